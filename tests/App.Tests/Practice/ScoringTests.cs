using Vesk.App.Framework;
using Vesk.App.Practice;

namespace Vesk.App.Tests;

public sealed class ScoringTests
{
    [Theory]
    [InlineData(-200, true, HitType.Miss, 0)]
    [InlineData(-199.9, true, HitType.Ok, 0.6)]
    [InlineData(-150, true, HitType.Good, 0.8)]
    [InlineData(-100, true, HitType.Perfect, 1)]
    [InlineData(100, true, HitType.Good, 0.8)]
    [InlineData(150, true, HitType.Ok, 0.6)]
    [InlineData(199.9, true, HitType.Ok, 0.6)]
    [InlineData(200, true, HitType.Miss, 0)]
    [InlineData(0, false, HitType.Miss, -1)]
    public void An_answer_is_graded_by_pitch_and_onset(float lateMs, bool matched, HitType grade, float rhythm) =>
        Assert.Equal(new NoteScore(7, grade != HitType.Miss, rhythm, grade), NoteScore.Grade(7, lateMs, matched));

    [Theory]
    [InlineData(Instrument.Guitar, false, "", 0, 0, 0)]
    [InlineData(Instrument.Guitar, false, "PPGGOM", 0.45, 0.4, 0.975)]
    [InlineData(Instrument.Guitar, true, "PPGGOM", 0.46, 0.4, 0.975)]
    [InlineData(Instrument.Ukulele, true, "PPGGOM", 0.42, 0.4, 0.9)]
    [InlineData(Instrument.Guitar, false, "OOOOO", 0.3, 0, 0)]
    public void The_figures_weigh_the_grades_over_all_notes_of_the_song(
        Instrument instrument, bool isIntermediate, string grades, float score, float pitch, float rhythm)
    {
        var store = Fill(NoteScoreStore.For(10, instrument, isIntermediate), grades);
        Assert.Equal(score, store.Score, 1e-5);
        Assert.Equal(pitch, store.Pitch, 1e-5);
        Assert.Equal(rhythm, store.Rhythm, 1e-5);
    }

    [Theory]
    [InlineData(100, "M", 0, false)]
    [InlineData(100, "MM", 1, false)]
    [InlineData(100, "MMM", 2, false)]
    [InlineData(100, "MMMMMM", 3, false)]
    [InlineData(100, "MMMMMMM", 3, true)]
    [InlineData(100, "PPPPPPPPPPPPMMMMMMMM", 3, false)]
    [InlineData(10, "MMMM", 3, false)]
    [InlineData(10, "MMMMM", 3, true)]
    [InlineData(88, "OOOOOOOOOOOOOOOOOOOO", 3, false)]
    public void Losses_raise_the_alarm_and_fail_beyond_two_fifths(int notes, string grades, int alarm, bool fails)
    {
        var store = Fill(new NoteScoreStore(notes), grades);
        Assert.Equal(alarm, store.Alarm);
        Assert.Equal(fails, store.HasFailed);
    }

    [Fact]
    public void A_note_judged_again_counts_only_with_its_new_grade()
    {
        var store = Fill(Fill(new NoteScoreStore(2), "MM"), "P");
        Assert.Equal(2, store.Count);
        Assert.Equal(50f, store.Loss);
        Assert.Equal(0.5f, store.Score);
    }

    [Fact]
    public void Evenly_late_notes_pass_exactly_and_skipped_ones_do_not_count()
    {
        foreach (var notes in Enumerable.Range(1, 200))
            Assert.Equal(0.6f, Fill(new NoteScoreStore(notes), new string('O', notes)).Score);

        var store = Fill(new NoteScoreStore(5), "PPM");
        store.Skip(3);
        store.Skip(4);
        Assert.Equal(2f / 3, store.Score);
        Assert.Equal(2f / 3, store.Pitch);
        store.Add(new NoteScore(3, true, 1, HitType.Perfect));
        Assert.Equal(0.75f, store.Score);
    }

    static NoteScoreStore Fill(NoteScoreStore store, string grades)
    {
        foreach (var (noteId, letter) in grades.Index())
            store.Add(new NoteScore(noteId, letter != 'M', 0, (HitType)"PGOM".IndexOf(letter)));
        return store;
    }
}
