using System.Diagnostics.CodeAnalysis;
using System.Numerics;

namespace Vesk.Scene;

/// <summary>What happens to text for which the rectangle has no room.</summary>
public enum TextOverflow { Overflow, Truncate, Ellipsis }

/// <summary>
/// Shows a string in its rectangle. All measures are right as soon as the string, a setting or the rectangle has changed.
/// </summary>
public partial class Text : Graphic, ILayoutElement
{
    const string EllipsisMark = "...";

    static readonly Color Ink = Color.Rgb(0x1E2452);

    Fonts? fonts;
    ShapedText? shaped;
    int fontsVersion;
    TextLayout? layout;
    Vector2 layoutBox;
    float? preferredWidth;
    (float Width, float Height)? preferredHeight;

    public Text()
    {
        Color = Ink;
        CatchesPointer = false;
    }

    [AllowNull]
    public string Value { get; set => Reshape(ref field, value ?? ""); } = "";

    public bool Bold { get; set => Reshape(ref field, value); }

    /// <summary>Whether the marks for bold, size and colour are read. Off for what people have typed.</summary>
    public bool RichText { get; set => Reshape(ref field, value); } = true;

    public float FontSize { get; set => Rearrange(ref field, value); } = 28;

    /// <summary>From one baseline to the next, in font sizes.</summary>
    public float LineHeight { get; set => Rearrange(ref field, value); } = 1.5f;

    public TextAnchor Align { get; set => Rearrange(ref field, value); } = TextAnchor.MiddleLeft;

    public bool Wrap { get; set => Rearrange(ref field, value); } = true;

    /// <summary>Whether a single character may be left for the last line, as while somebody types.</summary>
    public bool BreaksWhereFull { get; set => Rearrange(ref field, value); }

    public TextOverflow Overflow { get; set => Rearrange(ref field, value); }

    /// <summary>Whether the largest whole size between the two limits is taken at which all of the text fits.</summary>
    public bool BestFit { get; set => Rearrange(ref field, value); }

    public float MinFontSize { get; set => Rearrange(ref field, value); } = 10;

    /// <summary>0 stands for the font size.</summary>
    public float MaxFontSize { get; set => Rearrange(ref field, value); }

    public float OutlineWidth { get; set; }

    public Color OutlineColor { get; set; } = Color.Black;

    /// <summary>The width of the longest line when nothing is wrapped or shrunk.</summary>
    public float PreferredWidth
    {
        get
        {
            var text = Shaped;
            return preferredWidth ??= Break(text, FontSize, float.PositiveInfinity).Width;
        }
    }

    /// <summary>The height of all lines at the rectangle's present width.</summary>
    public float PreferredHeight => HeightAt(Node.Size.X);

    public float FittedFontSize => Layout.FontSize;

    public int LineCount => Layout.Lines.Count;

    /// <summary>
    /// How much of the string, marks included, lies before the first character that the rectangle has no room for.
    /// </summary>
    public int VisibleCharacters => Fit(Node.Size).CountFitting(Node.Size);

    Fonts Fonts => fonts ??= Stage.Shared<Fonts>();

    ShapedText Shaped
    {
        get
        {
            if (shaped is null || fontsVersion != Fonts.Version)
            {
                shaped = Shape(Value);
                fontsVersion = Fonts.Version;
                Refresh();
            }
            return shaped;
        }
    }

    TextLayout Layout
    {
        get
        {
            _ = Shaped;
            var box = DependsOnBox ? Node.Size : default;
            if (layout is not null && box == layoutBox)
                return layout;
            DropGlyphs();
            layout = Even(Fit(box), box);
            layoutBox = box;
            if (Overflow != TextOverflow.Overflow)
                layout.Cut(box, Overflow == TextOverflow.Ellipsis ? Shape(EllipsisMark) : null);
            return layout;
        }
    }

    bool DependsOnBox => Wrap || BestFit || Overflow != TextOverflow.Overflow;

    public float HeightAt(float width)
    {
        var text = Shaped;
        if (preferredHeight?.Width != width)
            preferredHeight = (width, Break(text, FontSize, width).Height);
        return preferredHeight.Value.Height;
    }

    /// <summary>The width that another string would have, unwrapped, with this text's settings.</summary>
    public float Measure(string text) => Break(Shape(text), FontSize, float.PositiveInfinity).Width;

    /// <summary>Lays the text out again and asks its modifiers anew.</summary>
    public void Refresh()
    {
        layout = null;
        preferredWidth = null;
        preferredHeight = null;
        DropGlyphs();
    }

    protected override void OnDestroy() => DropGlyphs();

    ShapedText Shape(string text) => new(text, Bold, RichText, Fonts);

    // A rectangle without width has not been sized yet; a column of single characters would help nobody.
    TextLayout Break(ShapedText text, float size, float width) =>
        new(text, FontSize, FontSize > 0 ? size / FontSize : 0, LineHeight, Wrap && width > 0 ? width : float.PositiveInfinity);

    TextLayout Fit(Vector2 box)
    {
        if (!BestFit)
            return Break(Shaped, FontSize, box.X);

        var high = (int)(MaxFontSize > 0 ? MaxFontSize : FontSize);
        var low = Math.Min((int)MinFontSize, high);
        while (low < high)
        {
            var middle = (low + high + 1) / 2;
            if (Break(Shaped, middle, box.X).Fits(box))
                low = middle;
            else
                high = middle - 1;
        }
        return Break(Shaped, low, box.X);
    }

    /// <summary>Leaves no single character for the last line. Centred text gets lines of like length for that.</summary>
    TextLayout Even(TextLayout text, Vector2 box)
    {
        var willBeCut = Overflow != TextOverflow.Overflow && !text.Fits(box);
        if (!Wrap || BreaksWhereFull || text.Lines.Count < 2 || willBeCut)
            return text;
        if (Alignment.X != 0.5f)
        {
            text.JoinLastWords(box.X);
            return text;
        }
        var width = box.X;
        for (var tooNarrow = width / 2; width - tooNarrow > 1;)
        {
            var middle = (tooNarrow + width) / 2;
            var narrower = Break(text.Text, text.FontSize, middle);
            if (narrower.Lines.Count > text.Lines.Count || narrower.SplitWords > text.SplitWords)
            {
                tooNarrow = middle;
            }
            else
            {
                text = narrower;
                width = middle;
            }
        }
        return text;
    }

    void Reshape<T>(ref T setting, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(setting, value))
        {
            setting = value;
            shaped = null;
        }
    }

    void Rearrange<T>(ref T setting, T value)
    {
        if (EqualityComparer<T>.Default.Equals(setting, value))
            return;
        setting = value;
        Refresh();
    }
}
