/*
 * Has a simulated player perform whole songs and checks that the roll asks for and grades their
 * strokes as it should. One test plays with a fixed lateness and counts the grades. The other
 * builds its own notes from the score, with rolled chords and muted strokes, and looks at the
 * final score.
 */
using Vesk.App.Notation;
using Vesk.App.Practice;
using Vesk.Hearing;

namespace Vesk.Journeys;

/// <summary>Real songs on the roll, judged by ear.</summary>
public sealed class RollJourneys : SongJourney
{
    [Theory]
    [InlineData(Instrument.Guitar, 15, 3, 0, HitType.Perfect)]
    [InlineData(Instrument.Ukulele, 6, 2, 125, HitType.Good)]
    public void Every_stroke_is_asked_for_once_and_graded_by_how_late_it_is(
        Instrument instrument, int course, int lesson, int lateMs, HitType grade)
    {
        SignIn(instrument);
        App.LaunchLesson(course, lesson);
        App.PlayAlong(1, lateMs);
        var roll = Song.tablatureVC;
        var strokes = roll.musicData.noteTotalCount;
        App.WaitUntil(() => roll.Scores.Count == strokes, "a grade for every stroke", Song.songLengthInSeconds + 1);

        // As many requests as strokes means that none was asked for twice.
        Assert.Equal(strokes, roll.RequestCount);
        // Whole-number division sets the floor: of 200 strokes, 190 must have the expected grade.
        Assert.InRange(roll.Scores.CountOf(grade), strokes * 95 / 100, strokes);
    }

    [Theory]
    [InlineData("guitar", "14 6")]
    [InlineData("ukulele", "7 2")]
    [InlineData("ukulele", "1 1 UkuleleStudyMapIntermediateDegree")]
    public void Rolled_chords_and_muted_strokes_count_as_the_clips_show_them(string instrument, string lesson)
    {
        const double Spread = 0.08;

        Do($"sign-in {instrument}", "allow", "latency 0", $"lesson {lesson}", "wait PracticePanel");
        App.WaitUntil(() => App.Stage.Live<PracticeManager>() is { isInit: true }, "the song to be loaded", 60);
        var score = Song.Score!;
        // A muted stroke becomes a short sound without pitch. A rolled chord is spread, its third
        // note sounding 0.16 s after the first, and other strokes sound together.
        var played = score.notes.Where(note => !note.isResets).SelectMany<Note_Node, ScoreNote>(note =>
        {
            var time = score.OnsetSeconds(note);
            var length = note.GetNoteWidth() * score.BeatSeconds;
            // The list holds the other notes of the chord, so the note itself is put in front.
            // Parts without a Midi number drop out.
            int[] pitches = [.. note.samePosXNoteList.Prepend(note).Select(part => part.Midi).OfType<int>()];
            return note.isChopped ? [new ScoreNote(time, [], 0.1)]
                : Roll.IsRolled(note) ? pitches.Select((midi, index) => new ScoreNote(time + Spread * index, [midi], length))
                : [new ScoreNote(time, pitches, length)];
        }).ToList();
        // Without such a stroke in the song the test would prove nothing.
        Assert.Contains(score.notes, note => note.isChopped || Roll.IsRolled(note));

        App.Room.PlayAlong(instrument == "guitar" ? Timbre.Guitar : Timbre.Ukulele, played);
        App.WaitForSongStart();
        App.Wait("ScorePanel", 300);
        Assert.InRange(LessonState.score, 0.9f, 1);
    }
}
