/*
 * Plays songs into the running app and checks how the engine, the song and the lesson state judge
 * them. App.Play goes through a whole run, while App.PlayAlong only starts the playing, so that a
 * test can pause, end or hold the song in between. Results are read from LessonState, and the
 * lesson after the song shows whether it was passed.
 */
using Vesk.App.Learning;
using Vesk.App.Practice;
using Vesk.App.Score;

namespace Vesk.Journeys;

/// <summary>Whole songs, played into the microphone and judged by the engine.</summary>
public sealed class SongRunJourneys : SongJourney
{
    bool IsNextLessonOpen => App.Playground.GetLessonState(MapName.StudyMap, 0, 4)!.isEnabled;

    /// <summary>
    /// Score is the share of notes hit times the worth of their timing. The same 125 ms cost a
    /// guitar 0.05 and a ukulele 0.2, which is one star less.
    /// </summary>
    [Theory]
    [InlineData(Instrument.Guitar, 1, 0, 1, 3)]
    [InlineData(Instrument.Guitar, 0.8, 0, 1, 2)]
    [InlineData(Instrument.Guitar, 1, 125, 0.95, 3)]
    [InlineData(Instrument.Ukulele, 1, 125, 0.8, 2)]
    public void The_score_is_what_was_played(Instrument instrument, double accuracy, int lateMs, double worth, int stars)
    {
        SignIn(instrument);
        OpenSong();
        var notes = Song.Score!.noteTotalCount;
        Assert.False(IsNextLessonOpen);

        App.Play(accuracy, lateMs);

        // The share played is rounded up to whole notes: of 21 notes at 0.8, 17 are played, which
        // makes 17/21.
        var hits = Math.Ceiling(notes * accuracy) / notes;
        Assert.Equal(hits * worth, LessonState.score, 1e-5);
        Assert.Equal(hits, LessonState.pitchScore, 1e-5);
        Assert.Equal(worth, LessonState.rhythmScore, 1e-5);
        Assert.Equal(stars, VeskTools.ScoreToStarLevel(LessonState.score));
        Assert.True(IsNextLessonOpen);
        Assert.False(Engine.IsRecording);
        App.WaitUntil(() => LessonState.highestScore == LessonState.score, "the server to take the score");
    }

    [Fact]
    public void Silence_fails_on_the_seventh_miss()
    {
        SignIn();
        OpenSong();
        // Rests cannot be missed, so only real notes count: notes[6] is the seventh, and the run
        // must end before the eighth is due.
        var notes = Song.Score!.notes.Where(note => !note.isResets).Select(Song.Score.OnsetSeconds).ToList();

        App.Play(accuracy: 0);

        Assert.InRange(LessonState.duration, notes[6], notes[7]);
        Assert.Equal((0, E_States.Stopped, false), (LessonState.score, Song.state, IsNextLessonOpen));
    }

    [Fact]
    public void A_song_that_ends_while_it_is_paused_ends_once()
    {
        SignIn();
        OpenSong();
        Do("play-along\nrun 8\ntap PlayToggle");

        App.Act(Song.GameOver);
        // Time for a second ending to show itself, were the pause to cause one.
        App.Run(2);

        Assert.Equal((E_States.Stopped, false), (Song.state, Engine.IsRecording));
        Assert.InRange(LessonState.score, 0.01, 0.2);
    }

    [Fact]
    public void The_band_waits_until_the_note_is_played()
    {
        SignIn();
        OpenSong();
        var first = (float)Song.Score!.OnsetSeconds(Song.Score.notes.First(note => !note.isResets));
        App.WaitUntil(() => Song.playTime >= first, "the first note");

        App.Act(() => Song.PauseForGuide(first));
        App.Run(3);
        // Three seconds on, the time must still be exactly that of the note, and the note not yet
        // judged.
        Assert.Equal((first, false), (Song.GetReferenceTime(), Song.tablatureVC.IsSend()));

        App.PlayAlong(accuracy: 0);
        App.WaitUntil(Song.tablatureVC.IsSend, "the note to be judged");
        App.Act(Song.PlayForGuide);
        App.Run(0.3);
        Assert.True(Song.tablatureVC.GetScore() > 0 && Song.playTime > first);
    }
}
