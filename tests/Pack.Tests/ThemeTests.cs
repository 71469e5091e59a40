/*
 * Instantiates one page for two instruments and compares a one-line summary of its colours, sizes
 * and children. The theme file changes pages of the ukulele, so the guitar must show the template
 * as written. The instrument is set and the theme configuration loaded before the page is made.
 */
namespace Vesk.Pack.Tests;

public sealed class ThemeTests
{
    [Theory]
    [InlineData(Instrument.Guitar, "#1E2452FF True 100 <0, 0> card 0")]
    [InlineData(Instrument.Ukulele, "#FF8800FF False 40 <30, 0> wave 1")]
    public void A_theme_dresses_its_instrument_and_passes_over_what_is_missing(Instrument instrument, string expected)
    {
        using var bench = new Bench();
        // One entry names a source that isn't in the page, and Hint has a colour that can't be
        // read. Neither may stop the rest: Hint is still hidden, and the entries after them still
        // apply.
        var stage = bench
            .Write("ukulele/configs/page.archive/pictures.atlas/wave.svg", Bench.Square)
            .Write("ukulele/configs/page.archive/Extra.xml", "<node/>")
            .Write("base/Page.theme.json", """
                {"ukulele/configs/page": {"configs": [
                  {"source": "Absent", "active": false},
                  {"source": "self", "color": "FF8800"},
                  {"source": "Hint", "active": false, "color": "no colour"},
                  {"source": "Picture", "target": "wave", "size": "native", "localPosition.x": 30},
                  {"source": "Slot", "target": "Extra"}]}}
                """)
            .Write("base/Page.xml", """
                <node fill="ink">
                  <ThemeIniter instrument="Ukulele"/>
                  <node name="Hint" text="x"/> <node name="Picture" size="100" image="card"/> <node name="Slot"/>
                </node>
                """)
            .Start();
        GlobalData.CurrentInstrument = instrument;
        ThemeIniter.InitThemeConfig(ResLoader.GetDataBundle());

        var page = ResLoader.LoadAndInstantiate("base/page", stage.Root);

        var picture = page.Require<Image>("Picture");
        // For the ukulele the width goes from 100 to the wave's own 40, localPosition.x moves the
        // picture without touching y, and the slot gains Extra as its child.
        Assert.Equal(expected, $"{page.Require<Image>().Color} {page["Hint"].Active} {picture.Node.Width} "
            + $"{picture.Node.LocalPosition} {picture.Sprite} {page["Slot"].ChildCount}");
    }
}
