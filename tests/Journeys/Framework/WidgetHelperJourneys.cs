/*
 * Drives single components inside a running app and checks what they do to their surroundings.
 * Each test brings the app to the state its component needs, adds it to a node or calls the
 * manager that serves it, lets time run, and then reads the node, the clipboard or the panel
 * stack. The text test starts bare, while the others go to the home screen first.
 */
using Vesk.App.Api;
using Vesk.App.Tuner;

namespace Vesk.Journeys;

/// <summary>The small components that need the texts, the user or the panel stack.</summary>
public sealed class WidgetHelperJourneys : Journey
{
    [Theory]
    [InlineData(Instrument.Guitar, "吉他")]
    [InlineData(Instrument.Ukulele, "尤克里里")]
    [InlineData(Instrument.Keyboard, "乐感")]
    public void A_text_follows_the_instrument_where_it_has_a_wording_for_it(Instrument instrument, string expected)
    {
        Do("start --bare");
        GlobalData.CurrentInstrument = instrument;
        var text = App.Stage.Root.AddChild("Label").Add<Text>();
        text.Node.Add<LocalizedText>(localized => localized.strId = "10");
        // The keyboard gets no id here, so it is expected to keep the wording of strId 10.
        text.Node.Add<InsToText>(wording =>
        {
            wording.guitarId = "301319";
            wording.ukuleleId = "301320";
        });
        App.Run(0.1);
        Assert.Equal(expected, text.Value);
    }

    [Fact]
    public void The_balloon_shows_once_and_plain_buttons_copy_the_assistants_id_and_close_their_panel()
    {
        App.ReachHome();
        App.Open(VeskPanel.BiscuitIntroducedPanel);
        var panel = CanvasManager.instance.ReturnTopPanel()!.Node;

        var balloon = panel.AddChild("Balloon").Add<Balloon>().Node;
        // Still there after 2.4 s and gone after 2.6 s, which pins the balloon's life between the
        // two.
        App.Run(2.4);
        Assert.True(balloon.Active);
        App.Run(0.2);
        Assert.False(balloon.Active);
        // This is a new component on a new node, so the memory of the first showing must lie
        // outside both.
        Assert.False(panel.AddChild("Again").Add<Balloon>().Node.Active);

        var button = panel.AddChild("Button").Add<Button>();
        var label = panel.AddChild("Label").Add<Text>();
        button.Node.Add<CopyWiChatId>(copy => copy.Label = label);
        App.Act(button.Click);
        // Without this, two empty strings would satisfy the next check.
        Assert.NotEmpty(IClipboard.Current.Text);
        Assert.Equal(App.WaitSignedIn().wechat, IClipboard.Current.Text);
        Assert.Equal(StrRes.GetText("300926"), label.Value);

        App.Act(panel.AddChild("Close").Add<PopMe>().Node.Require<Button>().Click);
        Assert.True(CanvasManager.instance.CheckTopPanel(VeskPanel.TopPanel));
    }

    [Fact]
    public void Pictures_load_from_a_file_and_a_missing_one_calls_nobody()
    {
        App.ReachHome();
        var path = Path.Combine(UConfig.DataFolder, "a picture.png");
        var widths = new List<int?>();
        File.WriteAllBytes(path, new Texture(3, 2).ToPNG());

        App.Expect("下载图片失败");
        foreach (var file in new[] { path, $"{path}.gone" })
            ResourceManager.Instance.LoadRes(file, ResourceManager.Origin.Local, Measure);
        App.Run(0.2);
        // The picture is 3 wide; a call for the missing file would add a second entry, even if it
        // were a null.
        Assert.Equal([3], widths);

        void Measure(WebRequest picture) => widths.Add(Texture.Decode(picture.Bytes)?.Width);
    }

    [Fact]
    public void Whoever_opened_a_share_page_goes_on_when_it_is_left()
    {
        App.ReachHome();
        var left = 0;
        App.Act(() => CanvasManager.instance.PushClockInSharePanelPanelByAuto(() => left++));
        // The second run gives a repeated callback time to show up in the count.
        Do("run 1", "tap BackButton", "run 1");
        Assert.Equal(1, left);
        Assert.False(CanvasManager.instance.ReturnTopPanel()!.isFrozen);
    }
}
