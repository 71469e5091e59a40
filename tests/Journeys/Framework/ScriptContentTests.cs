/*
 * Checks two things that ship with the app: the script that opens a notification's place, and the
 * texts of the regions. The first test asks for a place while the app is not ready to go there,
 * then lets it through and makes sure it is used up. The second compares the other regions' texts
 * with the mainland's, key by key.
 */
using System.Text.RegularExpressions;
using Vesk.App.Account;

namespace Vesk.Journeys;

/// <summary>The scripts and texts that ship with the app.</summary>
public sealed class ScriptContentTests : Journey
{
    [Fact]
    public void A_notification_waits_for_the_home_screen_and_then_opens_its_place_once()
    {
        Do("start --push \"type;test;\"", "tap _guitar", "tap ok", "gone AppStartPushPanel");
        var root = VeskApplication.instance;
        var canvas = CanvasManager.instance;
        UConfig.Config["DevMode"] = true;
        UserManager.Instance!.me = new VeskUser { id = "learner" };

        App.Act(root.CheckWhetherLocateTo);
        canvas.isFirstTimeEnteringTopPanel = false;
        App.Act(() => root.LocateTo("type;test;"));
        App.Act(() => root.LocateTo("'); error('x", true));
        // Asking for a place opens nothing by itself; the panel comes with the next check below.
        Assert.Equal(1, canvas.GetPanelCount());

        App.Act(root.CheckWhetherLocateTo);
        Do("wait TestLuaPanel", "see \"RhythmPanel\"", "tap Back", "wait LoginPanel");

        // The place was used up by the check before, so this one must leave the login panel alone.
        App.Act(root.CheckWhetherLocateTo);
        Assert.Equal(1, canvas.GetPanelCount());
    }

    [Fact]
    public void Every_text_exists_in_all_regions_with_the_same_placeholders()
    {
        Do("start --bare");
        var mainland = GlobalData.ReadData("Language_CN").Members.ToList();
        Assert.Equal(["乐感", "9999999 Not Found!", "-- key is empty"], new[] { "10", "9999999", "" }.Select(StrRes.GetText));
        foreach (var region in new[] { VeskRegion.TW, VeskRegion.HK })
        {
            AppConst.Region = region;
            Assert.Equal("樂感", StrRes.GetText("10"));
            Assert.True(StrRes.GetAreaCodes().Count >= 15);
            Assert.All(mainland, text => Assert.Equal(Placeholders(text.Value.Text), Placeholders(StrRes.GetText(text.Key))));
        }
    }

    /// <summary>
    /// Sorting lets a translation change the order: "{1} of {0}" and "{0}: {1}" both give "{0{1".
    /// "Not Found" is matched too, so a text missing from one region shows up as a difference.
    /// </summary>
    static string Placeholders(string text) =>
        string.Concat(Regex.Matches(text, @"\{\d+|Not Found").Select(match => match.Value).Order());
}
