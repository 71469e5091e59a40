using Vesk.App.Notation;

namespace Vesk.App.Tests.Notation;

public sealed class LyricTimelineTests
{
    static readonly LyricTimeline Timeline = new(
    [
        new KSC.KscWord(10, 12, ["a", "bbb"], [1000, 1000]),
        new KSC.KscWord(12, 14, ["cc", "d"], [1000, 1000]),
        new KSC.KscWord(21, 22, ["e", "unsung"], [1000]),
    ], words => words.Length * 10);

    [Theory]
    [InlineData(0, "abbb", 0)]
    [InlineData(10.5, "abbb", 5)]
    [InlineData(11.25, "abbb", 25)]
    [InlineData(11.6, "ccd", 0)]
    [InlineData(16.9, "ccd", 30)]
    [InlineData(17.1, "eunsung", 0)]
    [InlineData(99, "eunsung", 10)]
    public void After_a_seek_the_line_and_its_sweep_follow_from_the_time(float time, string line, float swept) =>
        Assert.Equal((line, swept), Timeline.At(time, resumedAt: time, pace: 1));

    [Theory]
    [InlineData(10.1, 0, 0)]
    [InlineData(10.85, 0, 10)]
    [InlineData(10.8, 10.5, 9)]
    public void At_half_speed_a_word_is_swept_in_three_quarters_of_its_time(float time, float resumedAt, float swept) =>
        Assert.Equal(swept, Timeline.At(time, resumedAt, pace: 4 / 3f).SweptWidth, 0.01);
}
