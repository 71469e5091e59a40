using Vesk.App.Practice;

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

        Assert.Equal(strokes, roll.RequestCount);
        Assert.InRange(roll.Scores.CountOf(grade), strokes * 95 / 100, strokes);
    }
}
