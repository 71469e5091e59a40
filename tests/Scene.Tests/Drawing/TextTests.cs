/*
 * Checks how a Text component measures, breaks, cuts, fits, aligns and draws its string. Label
 * makes the component with a known size and style on a fresh Sketch; a test then changes one
 * property and reads either the computed layout or the captured frame. At font size 20 a Chinese
 * character is 20 wide, the first line is 25 high and each further one adds 30, and most expected
 * numbers follow from that.
 */
using System.Numerics;
using static Vesk.Scene.Tests.Drawing.Sketch;

namespace Vesk.Scene.Tests.Drawing;

// A Chinese character is one font size wide, which makes the expected measures plain.
public sealed class TextTests
{
    readonly Sketch sketch = new();

    /// <summary>
    /// Three lines are 25 + 30 + 30 = 85 high, the empty one after a final line feed included, and
    /// an empty string still has the height of one line. With mixed sizes the largest sets the
    /// height: 40 gives 50, and the widths add up as 20 + 40 + 20 = 80.
    /// </summary>
    [Theory]
    [InlineData("", 0, 25)]
    [InlineData("吉他", 40, 25)]
    [InlineData("吉\n尤克里里\n", 80, 85)]
    [InlineData("吉\r\n他", 20, 55)]
    [InlineData("<b>吉</b><color=#FF0000>他</color>", 40, 25)]
    [InlineData("吉<size=40>他</size>吉", 80, 50)]
    [InlineData("<size=40><size=10>吉</size>他", 50, 50)]
    public void Measures_are_right_at_once_even_while_hidden(string value, float width, float height)
    {
        sketch.Canvas.Active = false;
        var text = Label("stale", 200, 10);
        // Reads both measures of the old string first, so a result that was kept and not renewed
        // would show below.
        _ = (text.PreferredWidth, text.PreferredHeight);

        text.Value = value;

        Assert.Equal(width, text.PreferredWidth, 0.1);
        Assert.Equal(height, text.PreferredHeight, 0.1);
    }

    /// <summary>
    /// The bar marks where a new line starts. In "一二三四，五" four characters fill the 80 units, but
    /// the comma may not open a line, so 四 moves down with it. "一二三四五" breaks after three, which
    /// spares 五 from standing alone. At width 1 each character gets its own line, though it is
    /// wider than the box.
    /// </summary>
    [Theory]
    [InlineData("一二三四五六", 80, "一二三四|五六")]
    [InlineData("一二三四，五", 80, "一二三|四，五")]
    [InlineData("一二三《四》", 80, "一二三|《四》")]
    [InlineData("one two three", 90, "one two |three")]
    [InlineData("one two\u00A0three", 100, "one |two\u00A0three")]
    [InlineData("一二三 guitar", 100, "一二三 |guitar")]
    [InlineData("mmm", 40, "mm|m")]
    [InlineData("一二三四五。", 80, "一二三|四五。")]
    [InlineData("一二三四五了！\n六", 100, "一二三|四五了！\n|六")]
    [InlineData("𠮷e\u0301👨‍👩‍👧", 1, "𠮷|e\u0301|👨‍👩‍👧")]
    [InlineData("一二三四五", 80, "一二三|四五", TextAnchor.MiddleCenter)]
    [InlineData("一二三四五\n六", 80, "一二三|四五\n|六", TextAnchor.UpperCenter)]
    [InlineData("mmmm m", 80, "mmmm |m", TextAnchor.MiddleCenter)]
    public void Lines_break_between_words_and_never_inside_a_character(
        string value, float width, string lines, TextAnchor align = TextAnchor.MiddleLeft)
    {
        var text = Label(value, width, 200);
        text.Align = align;

        // Groups the UTF-16 units by the height of their carets. Groups keep the order in which
        // they first appear, so the lines come out from top to bottom, and a surrogate pair or
        // joined emoji split over two lines would show as an extra bar.
        var found = value.Index().GroupBy(entry => text.CaretAt(entry.Index).Y, entry => entry.Item)
            .Select(line => string.Concat(line));

        Assert.Equal(lines, string.Join('|', found));
    }

    /// <summary>
    /// A width of 65 holds three characters. The count is in places of the source string, marks
    /// included: "&lt;b&gt;一二&lt;/b&gt;三" is 3 + 2 + 4 + 1 = 10. The first line counts even when
    /// the box is only 5 high.
    /// </summary>
    [Theory]
    [InlineData("一二三四五六", true, 60, 6)]
    [InlineData("一二三四五六", true, 30, 3)]
    [InlineData("一二三四五六", false, 60, 3)]
    [InlineData("<b>一二</b>三四", true, 30, 10)]
    [InlineData("一二三\n四", true, 5, 3)]
    public void It_knows_how_much_fits(string value, bool wrap, float height, int characters)
    {
        var text = Label(value, 65, height);
        text.Wrap = wrap;
        Assert.Equal(characters, text.VisibleCharacters);
    }

    /// <summary>
    /// The expected string has its line breaks and dots written out and is drawn without wrapping
    /// or cutting, so both pictures must match byte for byte. Cut to one line, "一二三四五" keeps four
    /// characters; when it may overflow, it breaks after three.
    /// </summary>
    [Theory]
    [InlineData("一二三四五六七八", TextOverflow.Ellipsis, false, 30, "一二三...")]
    [InlineData("一二三四", TextOverflow.Ellipsis, false, 30, "一二三四")]
    [InlineData("一二三四五六七八九", TextOverflow.Ellipsis, true, 60, "一二三四\n五六七...")]
    [InlineData("一二三四五六七八九", TextOverflow.Ellipsis, true, 60, "一二三四\n五六七...", TextAnchor.MiddleCenter)]
    [InlineData("一<b>二三四五</b>", TextOverflow.Ellipsis, true, 30, "一<b>二三</b>...")]
    [InlineData("一二三四五", TextOverflow.Truncate, true, 30, "一二三四")]
    [InlineData("一二三四五", TextOverflow.Overflow, true, 30, "一二三\n四五")]
    public void What_does_not_fit_is_cut_as_told(
        string value, TextOverflow overflow, bool wrap, float height, string looksLike, TextAnchor align = TextAnchor.MiddleLeft)
    {
        var text = Label(value, 85, height);
        text.Align = align;
        text.Overflow = overflow;
        text.Wrap = wrap;
        var cut = sketch.Renderer.Capture().ToPng();

        // The same component is reused, so place, style and alignment cannot make a difference.
        text.Value = looksLike;
        text.Overflow = TextOverflow.Overflow;
        text.Wrap = false;

        Assert.Equal(sketch.Renderer.Capture().ToPng(), cut);
    }

    /// <summary>
    /// Eight characters at 12 take 96 of the 100 units, and at 13 they would take 104. The size
    /// does not grow beyond the 20 that Label sets, nor shrink below 10, although fifteen
    /// characters are still 150 wide there. Marked sizes shrink in proportion: 40 becomes 24 when
    /// 20 becomes 12.
    /// </summary>
    [Theory]
    [InlineData("一二", 20)]
    [InlineData("一二三四五六七八", 12)]
    [InlineData("<size=40>一二三四</size>", 12)]
    [InlineData("一二三四五六七八九十一二三四五", 10)]
    public void Best_fit_takes_the_largest_size_that_fits(string value, float size)
    {
        var text = Label(value, 100, 30);
        text.BestFit = true;
        text.Wrap = false;
        Assert.Equal(size, text.FittedFontSize);
    }

    /// <summary>
    /// The string is 40 × 25 in a box of 160 × 140 around the origin, so its centre lies up to 80 -
    /// 20 = 60 sideways and 70 - 12.5 = 57.5 up or down.
    /// </summary>
    [Theory]
    [InlineData(TextAnchor.UpperLeft, -60, 57.5)]
    [InlineData(TextAnchor.UpperCenter, 0, 57.5)]
    [InlineData(TextAnchor.UpperRight, 60, 57.5)]
    [InlineData(TextAnchor.MiddleLeft, -60, 0)]
    [InlineData(TextAnchor.MiddleCenter, 0, 0)]
    [InlineData(TextAnchor.MiddleRight, 60, 0)]
    [InlineData(TextAnchor.LowerLeft, -60, -57.5)]
    [InlineData(TextAnchor.LowerCenter, 0, -57.5)]
    [InlineData(TextAnchor.LowerRight, 60, -57.5)]
    public void It_is_drawn_where_it_is_aligned(TextAnchor align, float x, float y)
    {
        Label("国国", 160, 140).Align = align;
        var ink = sketch.InkBounds();
        Assert.InRange(Vector2.Distance(ink.Center, new Vector2(x, y)), 0, 1.6);
    }

    [Fact]
    public void Latin_and_Chinese_are_drawn_as_wide_as_measured_and_are_kerned()
    {
        var text = Label("Am 和弦 Go", 190, 50);

        Assert.InRange(text.PreferredWidth - sketch.InkBounds().Width, -1, 3);
        Assert.True(text.Measure("AV") < text.Measure("A") + text.Measure("V") - 0.2f);
        // A box of exactly the measured width must not wrap the text, which a rounding error
        // between measuring and breaking would cause.
        text.Node.Width = text.PreferredWidth;
        Assert.Equal(1, text.LineCount);
    }

    /// <summary>
    /// The squares are centred at -20, 0 and 20, and their line at 15 - 12.5 = 2.5, hence the
    /// points at height 2. An unknown mark is measured as plain text, and with RichText off the
    /// colour marks take up width as well.
    /// </summary>
    [Fact]
    public void Marks_colour_their_part_unless_they_are_off_or_unknown()
    {
        var text = Label("■<color=#FF0000>■</color>■", 60, 30);
        sketch.AssertPixels("-20,2=white 0,2=red 20,2=white");

        Assert.True(text.Measure("<b>guitar</b>") > text.Measure("guitar"));
        Assert.True(text.Measure("<size=big>") > 60);
        text.RichText = false;
        Assert.True(text.PreferredWidth > 200);
    }

    /// <summary>
    /// The outline adds 5 on both sides, so the ink grows by 10. The glyph's cell ends at 10, which
    /// puts the point at 11 in the outline.
    /// </summary>
    [Fact]
    public void An_outline_surrounds_the_glyphs()
    {
        var text = Label("■", 20, 30);
        var bare = sketch.InkBounds();
        text.OutlineWidth = 5;
        text.OutlineColor = Red;
        Assert.Equal(bare.Width + 10, sketch.InkBounds().Width, 1.0);
        sketch.AssertPixels("0,2=white 11,2=red");
    }

    [Fact]
    public void A_modifier_shifts_single_characters_by_their_place_in_the_string()
    {
        var text = Label("<b>■</b>■", 40, 30);
        text.Node.Add<RaiseLast>();
        text.Refresh();
        sketch.AssertPixels("-10,2=white 10,2=black 10,52=white");
    }

    /// <summary>
    /// The node spans -160 to -140, left of the screen's edge at -100, but its text runs on to -40.
    /// Skipping by the node's box would lose the last square.
    /// </summary>
    [Fact]
    public void Text_that_overflows_into_view_is_not_skipped()
    {
        var text = Label("■■■■■■", 20, 30);
        text.Wrap = false;
        text.Node.X = -150;
        sketch.AssertPixels("-50,2=white");
    }

    /// <summary>
    /// 𠮷 takes the places 1 and 2, and both have the caret before it. Place 2 is therefore left out
    /// of the way back, which would give 1. The shift of 4 is less than half a character, so the
    /// nearest caret stays the same.
    /// </summary>
    [Fact]
    public void Carets_and_points_agree()
    {
        var text = Label("一𠮷\n三", 100, 100);

        Assert.Equal(new Rect(-30, 25, 0, 25), text.CaretAt(1));
        Assert.Equal(text.CaretAt(1), text.CaretAt(2));
        Assert.All([0, 1, 3, 4, 5], index => Assert.Equal(index, text.IndexAt(text.CaretAt(index).Center + new Vector2(4, 0))));
    }

    [Fact]
    public void Taiwan_gets_its_own_forms_of_characters()
    {
        Label("骨，", 100, 30);
        var mainland = sketch.Renderer.Capture().ToPng();
        sketch.Stage.Shared<Fonts>().Traditional = true;
        Assert.NotEqual(mainland, sketch.Renderer.Capture().ToPng());
    }

    [Fact]
    public void Without_fonts_nothing_is_drawn_and_the_package_is_named()
    {
        // The empty set of fonts is provided before the label exists, so nothing can be laid out
        // with the usual ones.
        sketch.Stage.Provide(new Fonts(installed: []));
        Label("吉他 guitar", 100, 30);

        Assert.Equal(default, sketch.InkBounds());
        Assert.Empty(sketch.Failures);
        Assert.Contains("fonts-noto-cjk", Assert.Single(sketch.Warnings));
    }

    Text Label(string value, float width, float height) => sketch.Place(width, height).Add<Text>(text =>
    {
        text.Value = value;
        text.FontSize = 20;
        text.Color = Color.White;
        text.Align = TextAnchor.UpperLeft;
    });

    /// <summary>
    /// Needs at least one offset, since the last element of an empty span cannot be taken.
    /// </summary>
    sealed class RaiseLast : Component, ITextModifier
    {
        public void Shift(Text text, Span<Vector2> offsets) => offsets[^1].Y += 50;
    }
}
