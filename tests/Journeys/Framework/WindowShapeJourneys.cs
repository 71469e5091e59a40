/*
 * Checks that two parts of a screen do not overlap once the window takes another shape; each row
 * gives the shape, the two parts and the steps that lead to the screen.
 */
namespace Vesk.Journeys;

public sealed class WindowShapeJourneys : Journey
{
    // No canvas is narrower than that of the first shape.
    [Theory]
    [InlineData("1837 1080", "statistics/Board", "statistics/Content", "include home", "tap \"Guitar\"", "wait ProfilePanel")]
    [InlineData("1837 1080", "Bind/DescribeText", "Bind/Accounts/_icons/phone", "include home", "include to-settings")]
    [InlineData("1837 1080", "InstrumentAndMusicality", "PickCoinWidget", "include home", "open GiftBagPanel")]
    [InlineData("1837 1080", "TopRow/Progress", "Modes",
        "sign-in keyboard", "include learner", "advance 0 3", "lesson 0 3", "wait Count")]
    [InlineData("1440 900", "Fret2", "\"六根弦的旅行\"",
        "sign-in", "wait TopPanel", "run 2", "tap Practice", "run 4", "tap \"低音小巷\"")]
    [InlineData("1920 1131", "LoginBoard/Card", "_anims/logo", "board")]
    public void What_hangs_on_different_edges_keeps_apart(string shape, string one, string other, params string[] way)
    {
        Do(way);
        // The screen is opened first and resized afterwards, so a layout worked out just once, on
        // opening, would fail here.
        Do("run 2", $"window {shape}", "run 1");
        Assert.False(App.Wait(one).WorldRect.Overlaps(App.Wait(other).WorldRect));
    }
}
