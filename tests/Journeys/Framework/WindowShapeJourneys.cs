namespace Vesk.Journeys;

public sealed class WindowShapeJourneys : Journey
{
    // No canvas is narrower than that of the first shape.
    [Theory]
    [InlineData("1837 1080", "include home\ntap \"Guitar\"\nwait ProfilePanel", "statistics/Board", "statistics/Content")]
    [InlineData("1837 1080", "include home\ninclude to-settings", "Bind/DescribeText", "Bind/Accounts/_icons/phone")]
    [InlineData("1837 1080", "include home\nopen GiftBagPanel", "InstrumentAndMusicality", "PickCoinWidget")]
    [InlineData("1837 1080", "sign-in keyboard\ninclude learner\nadvance 0 3\nlesson 0 3\nwait Count", "TopRow/Progress", "Modes")]
    [InlineData("1440 900", "sign-in\nwait TopPanel\nrun 2\ntap Practice\nrun 4\ntap \"低音小巷\"", "Fret2", "\"六根弦的旅行\"")]
    [InlineData("1920 1131", "board", "LoginBoard/Card", "_anims/logo")]
    public void What_hangs_on_different_edges_keeps_apart(string shape, string way, string one, string other)
    {
        Do(way, "run 2", $"window {shape}", "run 1");
        Assert.False(App.Wait(one).WorldRect.Overlaps(App.Wait(other).WorldRect));
    }
}
