using Vesk.App.Learning;
using Vesk.App.Api;
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.Journeys;

/// <summary>A journey that begins before the second song of the study map, the first for which the band doesn't wait.</summary>
public abstract class SongJourney : Journey
{
    /// <summary>Its place in the first course, which it ends.</summary>
    protected const int SecondSong = 3;

    protected PracticeManager Song => App.Song;

    protected MusicEngine Engine => App.Room.Engine;

    protected PracticeState LessonState => (PracticeState)App.Playground.GetLessonState()!;

    protected void SignIn(Instrument instrument = Instrument.Guitar) =>
        Do($"sign-in {instrument}", "include learner", $"advance 0 {SecondSong}");

    /// <summary>Somebody else on this computer has passed the songs of the first course with 80 points, and has left again.</summary>
    protected void LetAnotherPlayFirst() =>
        Do("start --installation friend", "board", "tap qq", "tap Accept", "signed-in", "pass GuitarStudyMap 1", "stop", "start");

    protected void OpenSong()
    {
        App.LaunchLesson(0, SecondSong);
        WaitForPlay();
    }

    protected void WaitForPlay() =>
        App.WaitUntil(() => App.Stage.Live<PracticeManager>()?.state == E_States.Playing, "the song to play");

    /// <summary>The log records of one type, once the server has written the awaited ones.</summary>
    protected List<JsonTree> Logs(string logType, Func<List<JsonTree>, bool> areComplete)
    {
        List<JsonTree> Read() => [.. App.Server.Backstage.Logs(logType).Select(JsonTree.Parse)];

        App.Run(0.1);
        SpinWait.SpinUntil(() => areComplete(Read()), TimeSpan.FromMinutes(1));
        return Read();
    }
}
