using System.Buffers.Binary;
using SkiaSharp;

namespace Vesk.Scene;

/// <summary>Decodes pictures from files, the way up in which they were taken.</summary>
static class PictureFile
{
    const long MostPixels = 100_000_000;

    // What can't be made smaller while it is decoded takes four bytes for each.
    const long MostPixelsOfPhoto = 250_000_000;

    static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear, SKMipmapMode.Linear);

    /// <summary>Null when the bytes are no picture, or are cut off or damaged.</summary>
    public static SKImage? Decode(ReadOnlySpan<byte> bytes) => Decode(bytes, isPhoto: false, codec => codec.Info.Size);

    /// <summary>Decodes a photo of any size, so that neither side of the result is longer than the given one.</summary>
    public static SKImage? DecodeSmall(ReadOnlySpan<byte> bytes, int side)
    {
        // Some files can be decoded at a fraction of their size. Twice the wanted one leaves enough to smooth.
        using var decoded = Decode(bytes, isPhoto: true, codec =>
            codec.GetScaledDimensions(Math.Min(1, 2f * side / Math.Max(codec.Info.Width, codec.Info.Height))));
        if (decoded is null)
            return null;
        var scale = Math.Min(1, (float)side / Math.Max(decoded.Width, decoded.Height));
        return Draw(decoded, SKMatrix.CreateScale(scale, scale));
    }

    static SKImage? Decode(ReadOnlySpan<byte> bytes, bool isPhoto, Func<SKCodec, SKSizeI> sizeFor)
    {
        if (bytes.IsEmpty)
            return null;
        using var data = SKData.CreateCopy(bytes);
        using var codec = SKCodec.Create(data);
        if (codec is null || (isPhoto && codec.EncodedFormat == SKEncodedImageFormat.Jpeg && !HasEnd(bytes)))
            return null;
        var size = sizeFor(codec);
        if ((long)size.Width * size.Height > (isPhoto ? MostPixelsOfPhoto : MostPixels))
            return null;

        // Cameras have colours of their own; the app's pictures are drawn as they are.
        using var colors = isPhoto ? SKColorSpace.CreateSrgb() : null;
        var alpha = codec.Info.AlphaType == SKAlphaType.Opaque ? SKAlphaType.Opaque : SKAlphaType.Premul;
        using var bitmap = new SKBitmap();
        var info = new SKImageInfo(size.Width, size.Height, SKImageInfo.PlatformColorType, alpha, colors);
        if (!bitmap.TryAllocPixels(info) || codec.GetPixels(info, bitmap.GetPixels()) != SKCodecResult.Success)
            return null;
        bitmap.SetImmutable();
        var image = SKImage.FromBitmap(bitmap);
        if (codec.EncodedOrigin == SKEncodedOrigin.TopLeft)
            return image;
        using (image)
            return Draw(image, Upright(codec.EncodedOrigin));
    }

    /// <summary>Whether a JPEG goes on to its last mark. Cut off, a progressive one would pass for a blurred photo.</summary>
    static bool HasEnd(ReadOnlySpan<byte> jpeg)
    {
        const int Mark = 0xFF, End = 0xD9;
        for (var at = 2; at + 1 < jpeg.Length; at++)
        {
            if (jpeg[at] != Mark || jpeg[at + 1] is 0 or Mark or (>= 0xD0 and <= 0xD7))
                continue;
            if (jpeg[at + 1] == End)
                return true;

            // What follows tells its own length; only the picture itself doesn't.
            if (!BinaryPrimitives.TryReadUInt16BigEndian(jpeg[(at + 2)..], out var length))
                return false;
            at += 1 + length;
        }
        return false;
    }

    /// <summary>How the stored rows and columns have to be turned or mirrored.</summary>
    static SKMatrix Upright(SKEncodedOrigin origin) => origin switch
    {
        SKEncodedOrigin.TopRight => Turn(-1, 0, 0, 1),
        SKEncodedOrigin.BottomRight => Turn(-1, 0, 0, -1),
        SKEncodedOrigin.BottomLeft => Turn(1, 0, 0, -1),
        SKEncodedOrigin.LeftTop => Turn(0, 1, 1, 0),
        SKEncodedOrigin.RightTop => Turn(0, -1, 1, 0),
        SKEncodedOrigin.RightBottom => Turn(0, -1, -1, 0),
        SKEncodedOrigin.LeftBottom => Turn(0, 1, -1, 0),
        _ => SKMatrix.Identity,
    };

    static SKMatrix Turn(int xx, int xy, int yx, int yy) => new(xx, xy, 0, yx, yy, 0, 0, 0, 1);

    /// <summary>The image after that change, on a canvas just as large as it needs.</summary>
    static SKImage Draw(SKImage image, SKMatrix change)
    {
        var area = change.MapRect(SKRect.Create(image.Width, image.Height));
        var width = Math.Max(1, (int)MathF.Round(area.Width));
        var height = Math.Max(1, (int)MathF.Round(area.Height));
        using var surface = SKSurface.Create(
            new SKImageInfo(width, height, image.ColorType, image.AlphaType, image.ColorSpace));
        surface.Canvas.Scale(width / area.Width, height / area.Height);
        surface.Canvas.Translate(-area.Left, -area.Top);
        surface.Canvas.Concat(change);
        surface.Canvas.DrawImage(image, 0, 0, Smooth);
        return surface.Snapshot();
    }
}
