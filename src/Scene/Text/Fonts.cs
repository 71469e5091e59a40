using SkiaSharp;

namespace Vesk.Scene;

/// <summary>Finds for each character the first installed font that has it.</summary>
public sealed class Fonts
{
    const int FirstIdeograph = 0x4E00;

    // The medium weight is installed as a family of its own.
    static readonly string[] LatinFamilies = ["Quicksand Medium", "Quicksand"];
    static readonly string[] BoldLatinFamilies = ["Quicksand"];
    static readonly string[] SimplifiedFamilies = ["Noto Sans CJK SC", "PingFang SC", "Microsoft YaHei"];
    static readonly string[] TraditionalFamilies = ["Noto Sans CJK TC", "PingFang TC", "Microsoft JhengHei"];
    static readonly string[] EmojiFamilies = ["Noto Color Emoji", "Apple Color Emoji", "Segoe UI Emoji"];

    // Quicksand has these too, but narrow and low; Chinese sentences need the full-width forms.
    const string ChinesePunctuation = "“”…—";

    // The Chinese fonts have these only in full width, which would tear chord names apart.
    const string Accidentals = "♯♭♮";
    const string AccidentalFamily = "DejaVu Sans";

    readonly string[] installed;
    readonly Dictionary<(string Family, bool Bold), FontFace?> faces = [];
    readonly Dictionary<(int CodePoint, bool Bold), FontFace?> chosen = [];

    public Fonts() : this([.. SKFontManager.Default.FontFamilies])
    {
    }

    /// <param name="installed">The families that may be used.</param>
    public Fonts(string[] installed) => this.installed = installed;

    /// <summary>Whether Chinese characters take the forms used in Taiwan.</summary>
    public bool Traditional
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            chosen.Clear();
            Version++;
        }
    }

    /// <summary>Changes whenever shaped texts have become stale.</summary>
    internal int Version { get; private set; }

    internal HarfBuzzSharp.Buffer Buffer { get; } = new();

    string[] ChineseFamilies => Traditional ? TraditionalFamilies : SimplifiedFamilies;

    /// <summary>The face to draw a character with; null only when no font is installed at all.</summary>
    internal FontFace? For(int codePoint, bool bold)
    {
        if (!chosen.TryGetValue((codePoint, bold), out var face))
            chosen[(codePoint, bold)] = face = Search(codePoint, bold);
        return face;
    }

    FontFace? Search(int codePoint, bool bold)
    {
        var candidates = Preferred(char.ConvertFromUtf32(codePoint), bold ? BoldLatinFamilies : LatinFamilies)
            .Concat(EmojiFamilies)
            .Intersect(installed)
            .Concat(installed)
            .Select(family => Open(family, bold))
            .OfType<FontFace>();
        var found = candidates.FirstOrDefault(face => face.Has(codePoint));
        if (found is null && codePoint is < 0x7F or (>= FirstIdeograph and < 0x9FA6))
            Stage.Current.Warn("Fonts are missing, so some texts cannot be shown. Install fonts-noto-cjk and fonts-quicksand.");
        return found ?? candidates.FirstOrDefault();
    }

    string[] Preferred(string character, string[] latin) =>
        ChinesePunctuation.Contains(character) ? [.. ChineseFamilies, .. latin]
        : Accidentals.Contains(character) ? [AccidentalFamily, .. ChineseFamilies]
        : [.. latin, .. ChineseFamilies];

    FontFace? Open(string family, bool bold)
    {
        if (faces.TryGetValue((family, bold), out var face))
            return face;
        var weight = bold ? SKFontStyleWeight.Bold : SKFontStyleWeight.Medium;
        using var style = new SKFontStyle(weight, SKFontStyleWidth.Normal, SKFontStyleSlant.Upright);
        var typeface = SKFontManager.Default.MatchFamily(family, style);
        return faces[(family, bold)] = typeface is null || typeface.IsEmpty ? null : new FontFace(typeface);
    }
}
