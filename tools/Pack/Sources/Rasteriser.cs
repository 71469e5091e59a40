using System.Xml;
using SkiaSharp;
using Svg.Skia;

namespace Vesk.Pack;

/// <summary>Turns SVG into PNG, and keeps the result in a folder that all checkouts share.</summary>
sealed class Rasteriser(string cacheFolder)
{
    // Flat colours compress well without filters, and then decode fastest.
    static readonly SKPngEncoderOptions Encoding = new(SKPngEncoderFilterFlags.None, zLibLevel: 3);

    public byte[] ToPng(string svg, SKSizeI pixels, string key, string file)
    {
        var cached = Path.Combine(cacheFolder, key + ".png");
        if (File.Exists(cached))
            return File.ReadAllBytes(cached);
        var png = Draw(svg, pixels, file);
        OutputFolder.WriteWhole(cached, png);
        return png;
    }

    static byte[] Draw(string text, SKSizeI pixels, string file)
    {
        using var svg = new SKSvg();
        var picture = Parse(svg, text, file);
        using var surface = SKSurface.Create(new SKImageInfo(pixels.Width, pixels.Height));
        surface.Canvas.Clear(SKColors.Transparent);
        surface.Canvas.Scale(pixels.Width / picture.CullRect.Width, pixels.Height / picture.CullRect.Height);
        surface.Canvas.DrawPicture(picture);
        using var pixmap = surface.PeekPixels();
        using var png = pixmap.Encode(Encoding)!;
        return png.ToArray();
    }

    static SKPicture Parse(SKSvg svg, string text, string file)
    {
        try
        {
            return svg.FromSvg(text) ?? throw new ContentException(new Place(file), "the drawing cannot be read");
        }
        catch (XmlException error)
        {
            throw new ContentException(new Place(file, error.LineNumber), error.Message);
        }
    }
}
