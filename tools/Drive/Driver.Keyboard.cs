using Vesk.App.Learning;
using Vesk.App.Api;
using Vesk.Hearing;

namespace Vesk.Drive;

// A learner at a keyboard.
public sealed partial class Driver
{
    /// <summary>Strikes a key of the learner's own keyboard, and holds it that long.</summary>
    public void Strike(int midi, double seconds = 0.5)
    {
        Room.Player.Play(Timbre.Piano, [midi], seconds);
        Run(seconds);
    }

    /// <summary>The notes of a rendered keyboard song or drill item.</summary>
    public List<ScoreNote> KeyboardNotes(string song) =>
    [
        .. JsonTree.Parse(File.ReadAllText(Path.Combine(MediaFolder, "songs", song, "midi.json")))["chords"]
            .Select(chord => new ScoreNote(
                chord["t"].AsDouble, [.. chord["midi"].Select(key => key.AsInt)], chord["d"].AsDouble)),
    ];

    void PlayAlongOnKeys(double accuracy, double lateMs, double spreadMs)
    {
        WaitUntil(() => Playground.GetLessonData() is VeskKeyboardPractice { isDetail: true }, "a keyboard song");
        Follow(Timbre.Piano, KeyboardNotes(((VeskSong)Playground.GetLessonData()!).name), accuracy, lateMs, spreadMs);
        WaitUntil(() => Room.Engine.State != PlayState.Stopped, "the song to start", SongPatience);
    }

    /// <summary>Until the song ends or pauses.</summary>
    void PlayOnKeys(double accuracy, double lateMs, double spreadMs)
    {
        PlayAlongOnKeys(accuracy, lateMs, spreadMs);
        WaitUntil(() => Room.Engine.State == PlayState.Stopped, "the end of the song", SongPatience + 4 * Room.Engine.Duration);
        Room.PlayAlong(Timbre.Piano, []);
        Frame();
    }
}
