/*
 * Turns source files into Picture records whose size and key are known at once, while the costly
 * packing waits until Pack is called. A bitmap is passed on as it is. A drawing first gets the
 * pictures that it names embedded by Compose, then its size, insets and density are read from the
 * root element, and the Rasteriser makes the PNGs when asked. Of remembers each file's picture;
 * Fill reads its drawing anew each time, since the values differ.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Numerics;
using System.Security;
using System.Text;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Vesk.Pack;

/// <summary>A source picture: its size in canvas units, a key that changes with it, and the way to its packed form.</summary>
sealed record Picture(Vector2 Size, string Key, Func<PackedPicture> Pack);

/// <summary>Reads the pictures of the content, each once, and rasterises only those that are asked for.</summary>
sealed partial class Pictures(SourceTree sources, Look look, Rasteriser rasteriser)
{
    const int DeepestComposition = 8;

    /// <summary>Large pictures get fewer pixels a unit: they would cost more memory than their sharpness is worth.</summary>
    static readonly (float LargestArea, float Density)[] Densities = [(1.1e6f, 2), (2.3e6f, 1.5f), (float.MaxValue, 1)];

    /// <summary>
    /// GetOrAdd can run its function twice when threads race; with Lazy the file is still read
    /// once. A failure is kept too, so each later request throws the same exception.
    /// </summary>
    readonly ConcurrentDictionary<string, Lazy<Picture>> pictures = new();

    public Picture Of(SourceAsset asset) => pictures.GetOrAdd(asset.File, file => new Lazy<Picture>(() =>
        Path.GetExtension(file) == ".svg" ? ReadDrawing(file, File.ReadAllText(file)) : ReadBitmap(file))).Value;

    /// <summary>A drawing in which each $name has been replaced.</summary>
    public Picture Fill(string file, IReadOnlyDictionary<string, string> values) =>
        ReadDrawing(file, Gap().Replace(File.ReadAllText(file), gap => SecurityElement.Escape(values[gap.Groups[1].Value])));

    /// <summary>
    /// DecodeBounds reads just the size. The packed picture has the file's own bytes, a density of
    /// 1 and no insets.
    /// </summary>
    static Picture ReadBitmap(string file)
    {
        var bytes = File.ReadAllBytes(file);
        var info = SKBitmap.DecodeBounds(bytes);
        if (info.IsEmpty)
            throw new ContentException(new Place(file), "the picture cannot be read");
        var key = Digest.Of(bytes);
        return new Picture(new Vector2(info.Width, info.Height), key, () => new(key, info.Width, info.Height, 1, default, bytes));
    }

    Picture ReadDrawing(string file, string text)
    {
        var svg = Compose(file, text, depth: 0);
        // The first match is the outermost <svg>, whose attributes describe the whole picture.
        var root = RootTag().Match(svg).Value;
        // A missing attribute, or one with a unit such as '100px', is read as 0 and so is rejected
        // here.
        if (Numbers(root, "width") is not [> 0 and var width] || Numbers(root, "height") is not [> 0 and var height])
            throw new ContentException(new Place(file), "the <svg> element needs a width and a height in canvas units");
        // Four numbers in data-slice come before the kit's table; with another count the attribute
        // is ignored.
        var border = Numbers(root, "data-slice") is [var left, var top, var right, var bottom]
            ? new Insets(left, top, right, bottom)
            : IsInKit(file) ? look.SliceOf(Path.GetFileNameWithoutExtension(file)) : default;
        // A drawing of 1000 by 1000 units has an area of 1.0e6 and gets density 2, so 2000 by 2000
        // pixels; one of 1500 by 1500 gets 1.5.
        var density = Numbers(root, "data-density") is [> 0 and var given]
            ? given
            : Densities.First(step => width * height <= step.LargestArea).Density;
        var pixels = new SKSizeI((int)MathF.Ceiling(width * density), (int)MathF.Ceiling(height * density));
        // Has to cover all that shapes the result. Something left out could change while cached
        // PNGs and packed files with the old key stay in use.
        var key = Digest.Of($"{density} {border.Left} {border.Top} {border.Right} {border.Bottom} {svg}");
        return new Picture(new Vector2(width, height), key, () =>
        {
            var pngs = rasteriser.ToPngs(svg, pixels, key, file);
            // The first PNG has the full size, the others are its halvings.
            return new PackedPicture(key, pixels.Width, pixels.Height, density, border, pngs[0]) { Reductions = [.. pngs[1..]] };
        });
    }

    static bool IsInKit(string file) => Path.GetFileName(Path.GetDirectoryName(file)) == "kit";

    /// <summary>The drawing's text with every picture that it names embedded, so that its key covers them too.</summary>
    string Compose(string file, string svg, int depth)
    {
        // Depth stands in for a check for cycles: a drawing nested more than eight levels down is
        // taken to contain itself.
        if (depth > DeepestComposition)
            throw new ContentException(new Place(file), "the picture contains itself");
        return !svg.Contains("<image") ? svg : NamedPicture().Replace(svg, link =>
        {
            var place = new Place(file, svg.AsSpan(0, link.Index).Count('\n') + 1);
            // Find returns null only for sounds; a missing picture throws.
            var inner = sources.Find(link.Groups[2].Value, AssetKind.Picture, place)!.File;
            var (type, bytes) = Path.GetExtension(inner) switch
            {
                ".svg" => ("svg+xml", Encoding.UTF8.GetBytes(Compose(inner, File.ReadAllText(inner), depth + 1))),
                var extension => (extension == ".png" ? "png" : "jpeg", File.ReadAllBytes(inner)),
            };
            // The first group ends with the opening quote of href, so only the closing one is
            // added.
            return $"{link.Groups[1].Value}data:image/{type};base64,{Convert.ToBase64String(bytes)}\"";
        });
    }

    /// <summary>
    /// The result has at least one number: a missing attribute gives [0], and a part that is no
    /// number counts as 0.
    /// </summary>
    static float[] Numbers(string tag, string attribute)
    {
        var value = Attribute().Matches(tag).FirstOrDefault(match => match.Groups[1].Value == attribute)?.Groups[2].Value ?? "";
        return [.. value.Split(',')
            .Select(part => float.TryParse(part, CultureInfo.InvariantCulture, out var number) ? number : 0)];
    }

    [GeneratedRegex(@"<svg\s[^>]*>")]
    private static partial Regex RootTag();

    [GeneratedRegex("""([\w:-]+)=["']([^"']*)["']""")]
    private static partial Regex Attribute();

    /// <summary>
    /// References that are already data: URIs are left alone, and href has to be in double quotes.
    /// </summary>
    [GeneratedRegex("(<image\\b[^>]*?href=\")(?!data:)([^\"]+)\"")]
    private static partial Regex NamedPicture();

    /// <summary>
    /// The name runs on through letters, digits and underscores, so '$point0' asks for 'point0',
    /// and the values must have it.
    /// </summary>
    [GeneratedRegex(@"\$(\w+)")]
    private static partial Regex Gap();
}
