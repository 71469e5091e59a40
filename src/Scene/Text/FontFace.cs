using SkiaSharp;
using SkiaSharp.HarfBuzz;
using Harf = HarfBuzzSharp;

namespace Vesk.Scene;

/// <summary>One installed font in one weight, ready for shaping and drawing.</summary>
sealed class FontFace
{
    /// <summary>Shaping works in whole numbers; this many make one em.</summary>
    public const float UnitsPerEm = 2048;

    // A ligature would join characters that carets and letter spacing have to tell apart.
    static readonly Harf.Feature[] Features = [Harf.Feature.Parse("-liga"), Harf.Feature.Parse("-clig")];

    readonly SKTypeface typeface;
    readonly SKFont font;
    Harf.Font? shaper;

    public FontFace(SKTypeface typeface)
    {
        this.typeface = typeface;
        font = new SKFont(typeface)
        {
            Subpixel = true,
            LinearMetrics = true,
            BaselineSnap = false,
            Hinting = SKFontHinting.None,
            Edging = SKFontEdging.Antialias,
        };
    }

    public bool Has(int codePoint) => font.ContainsGlyph(codePoint);

    /// <summary>The font at a size; valid until the next call.</summary>
    public SKFont AtSize(float size)
    {
        font.Size = size;
        return font;
    }

    public void Shape(Harf.Buffer buffer) => (shaper ??= OpenShaper()).Shape(buffer, Features);

    Harf.Font OpenShaper()
    {
        using var blob = typeface.OpenStream(out var index).ToHarfBuzzBlob();
        using var face = new Harf.Face(blob, index) { UnitsPerEm = typeface.UnitsPerEm };
        var opened = new Harf.Font(face);
        opened.SetScale((int)UnitsPerEm, (int)UnitsPerEm);
        opened.SetFunctionsOpenType();
        return opened;
    }
}
