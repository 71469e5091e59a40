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
    public void The_line_and_its_sweep_follow_from_the_time(float time, string line, float swept) =>
        Assert.Equal((line, swept), Timeline.At(time));
}
