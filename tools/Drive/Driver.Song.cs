using Vesk.App.Practice;
using Vesk.App.Notation;
using Vesk.Hearing;

namespace Vesk.Drive;

// A learner who plays the song on the practice panel.
public sealed partial class Driver
{
    /// <summary>Time for loading, for tips and for the movie before the first song.</summary>
    const double SongPatience = 120;

    public PracticeManager Song => Stage.Live<PracticeManager>() ?? throw Failure("No song is open.");

    /// <summary>Plays along until the run is over, or while practising until the loop begins again.</summary>
    public void Play(double accuracy = 1, double lateMs = 0, double spreadMs = 0)
    {
        if (GlobalData.IsKeyboard)
        {
            PlayOnKeys(accuracy, lateMs, spreadMs);
            return;
        }
        PlayAlong(accuracy, lateMs, spreadMs);
        var song = Song;
        var secondsOfWaiting = song.Score!.notes.Count;
        bool IsLoopOver() => song.state == E_States.Seeking && song.seekToTime < song.playTime;
        WaitUntil(() => song.state is E_States.Ending or E_States.Stopped || IsLoopOver(), "the end of the song",
            song.songLengthInSeconds / MusicEngine.SlowestSpeed + secondsOfWaiting + Patience);
        Frame();
    }

    /// <summary>From now on the learner plays that share of the notes, that late; the gaps are evenly spread.</summary>
    /// <param name="spreadMs">How far the notes lie about that lateness: the standard deviation.</param>
    public void PlayAlong(double accuracy = 1, double lateMs = 0, double spreadMs = 0)
    {
        if (GlobalData.IsKeyboard)
        {
            PlayAlongOnKeys(accuracy, lateMs, spreadMs);
            return;
        }
        WaitUntil(() => Stage.Live<PracticeManager>() is { isInit: true }, "a song to be loaded", SongPatience);
        Follow(GlobalData.IsGuitar ? Timbre.Guitar : Timbre.Ukulele, NotesOf(Song.Score!), accuracy, lateMs, spreadMs);
        WaitForSongStart();
    }

    /// <summary>Gives seconds, the same in every run.</summary>
    internal static Func<double> Lateness(double lateMs, double spreadMs)
    {
        var random = new Random(1);
        double Normal() => Math.Sqrt(-2 * Math.Log(1 - random.NextDouble())) * Math.Cos(Math.Tau * random.NextDouble());
        return () => (lateMs + spreadMs * Normal()) / 1000;
    }

    void Follow(Timbre timbre, List<ScoreNote> notes, double accuracy, double lateMs, double spreadMs)
    {
        var share = (decimal)accuracy;
        var lateness = Lateness(lateMs, spreadMs);
        var played = notes.Where((_, index) => Math.Ceiling((index + 1) * share) > Math.Ceiling(index * share))
            .Select(note => note with { Time = note.Time + lateness() });
        Room.PlayAlong(timbre, played, awaited: notes);
    }

    /// <summary>Taps the button of the movie before the first song, or that beside the pictures of a loaded one.</summary>
    public void WaitForSongStart()
    {
        bool HasStarted() =>
            Stage.Live<PracticeManager>() is { isInit: true, state: not (E_States.Downloading or E_States.Initializing) };
        string? StartButton() => Array.Find(["ReadyButton", "_startBtn"], Shows);

        WaitUntil(() => HasStarted() || StartButton() is not null, "the song to start", SongPatience);
        if (StartButton() is { } button)
            Tap(button);
        WaitUntil(HasStarted, "the song to start", SongPatience);
    }

    static List<ScoreNote> NotesOf(MusicXML score) =>
    [
        .. score.notes.Where(note => !note.isResets).Select(note => new ScoreNote(
            score.OnsetSeconds(note),
            [.. note.samePosXNoteList.Prepend(note).Where(part => !part.isPercussive).Select(part => part.Midi).OfType<int>()],
            note.GetNoteWidth() * score.BeatSeconds)),
    ];
}
