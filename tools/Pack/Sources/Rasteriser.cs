using System.Xml;
using SkiaSharp;
using Svg.Skia;
using Vesk.App.Framework;

namespace Vesk.Pack;

/// <summary>Turns SVG into PNG, and keeps the result in a folder that all checkouts share.</summary>
sealed class Rasteriser(string cacheFolder)
{
    const int LargestUnreduced = 60_000;

    // Flat colours compress well without filters, and then decode fastest.
    static readonly SKPngEncoderOptions Encoding = new(SKPngEncoderFilterFlags.None, zLibLevel: 3);

    /// <summary>The drawing, and after it halved again and again for as long as it is large.</summary>
    public byte[][] ToPngs(string svg, SKSizeI pixels, string key, string file)
    {
        List<SKSizeI> sizes = [pixels];
        while (sizes[^1] is { Width: > 1, Height: > 1 } last && last.Width * last.Height > LargestUnreduced)
            sizes.Add(new SKSizeI(last.Width / 2, last.Height / 2));
        var cached = sizes.ConvertAll(size => Path.Combine(cacheFolder, $"{key}-{size.Width}.png"));
        if (!cached.TrueForAll(IsWhole))
        {
            var image = Draw(svg, pixels, file);
            foreach (var (size, place) in sizes.Zip(cached))
            {
                image = size == pixels ? image : Reduce(image, size);
                using var pixmap = image.PeekPixels();
                using var png = pixmap.Encode(Encoding)!;
                AtomicFile.Write(place, png.ToArray());
            }
            image.Dispose();
        }

        // What no build has used for a month is deleted from the shared folder.
        cached.ForEach(file => File.SetLastWriteTimeUtc(file, DateTime.UtcNow));
        return [.. cached.Select(File.ReadAllBytes)];
    }

    /// <summary>After a power cut a file can be there, and end in zeros.</summary>
    static bool IsWhole(string png) => File.Exists(png) && File.ReadAllBytes(png) is [.., not 0];

    static SKImage Draw(string text, SKSizeI pixels, string file)
    {
        using var svg = new SKSvg();
        var picture = Parse(svg, text, file);
        using var surface = SKSurface.Create(new SKImageInfo(pixels.Width, pixels.Height));
        surface.Canvas.Scale(pixels.Width / picture.CullRect.Width, pixels.Height / picture.CullRect.Height);
        surface.Canvas.DrawPicture(picture);
        return surface.Snapshot();
    }

    /// <summary>Disposes of the larger image.</summary>
    static SKImage Reduce(SKImage larger, SKSizeI size)
    {
        using (larger)
        {
            using var surface = SKSurface.Create(new SKImageInfo(size.Width, size.Height));
            surface.Canvas.DrawImage(larger, SKRect.Create(size), new SKSamplingOptions(SKFilterMode.Linear));
            return surface.Snapshot();
        }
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
