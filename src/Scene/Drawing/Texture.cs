using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Vesk.Scene;

/// <summary>A picture in memory: decoded from a file or written by code. Rows are counted from the bottom.</summary>
public sealed partial class Texture : IDisposable
{
    const int PlaceholderSize = 8;
    const int SmallestHalved = 32;

    // Up to here plain filtering is smooth.
    const float MostShrinking = 2.01f;

    static readonly SKSamplingOptions Plain = new(SKFilterMode.Linear);

    Func<byte[]>? encoded;
    Lazy<SKImage?>? decoding;
    SKImage? image;
    SKShader? repeating;
    SKShader? clamped;
    Texture? half;
    bool isFleeting;

    // Red, green, blue and straight alpha, top row first; made only when code reads or writes pixels.
    byte[]? pixels;

    /// <summary>A transparent picture.</summary>
    public Texture(int width, int height)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(width);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(height);
        Width = width;
        Height = height;
    }

    /// <summary>Takes over an image.</summary>
    public Texture(SKImage image) : this(image.Width, image.Height) => this.image = image;

    public string Name { get; set; } = "";

    public int Width { get; private set; }

    public int Height { get; private set; }

    /// <summary>Above 1 for pictures that were packed for high-density screens.</summary>
    public float PixelsPerUnit { get; set; } = 1;

    /// <summary>In canvas units: the size to lay it out in.</summary>
    public Vector2 Size => new Vector2(Width, Height) / PixelsPerUnit;

    public bool IsDisposed { get; private set; }

    /// <summary>The file of the picture knew no transparency.</summary>
    public bool IsOpaque => Image.AlphaType == SKAlphaType.Opaque;

    /// <summary>The picture for Skia; it is replaced when pixels are written.</summary>
    public SKImage Image => image ??= encoded is null ? SKImage.FromPixelCopy(PixelFormat, Pixels) : DecodeDeferred();

    // Halved in advance, a picture is smooth at any size, and much sooner drawn without a graphics card than with mipmaps.
    Texture Half => half ??= Paint(
        Width / 2, Height / 2, canvas => canvas.DrawImage(Image, SKRect.Create(Width / 2, Height / 2), Plain));

    SKImageInfo PixelFormat => new(Width, Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);

    byte[] Pixels => pixels ??= ReadPixels();

    /// <summary>
    /// Reads PNG, JPEG, WebP or the first frame of a GIF; null when the bytes are none of these or are cut off.
    /// </summary>
    public static Texture? Decode(ReadOnlySpan<byte> bytes, string name = "") =>
        PictureFile.Decode(bytes) is { } image ? new Texture(image) { Name = name } : null;

    /// <summary>
    /// Reads a photo of whatever size as one whose sides are no longer than that. Null as for <see cref="Decode"/>.
    /// </summary>
    public static Texture? DecodeSmall(ReadOnlySpan<byte> bytes, int side) =>
        PictureFile.DecodeSmall(bytes, side) is { } image ? new Texture(image) : null;

    /// <summary>A picture of known size that is decoded when it is first needed.</summary>
    public static Texture Deferred(string name, int width, int height, Func<byte[]> read) =>
        new(width, height) { Name = name, encoded = read };

    /// <summary>The 8 × 8 chequer that stands in for a picture that is missing or unreadable.</summary>
    public static Texture Placeholder() => new(Chequer(PlaceholderSize, PlaceholderSize)) { Name = "placeholder" };

    /// <summary>Begins to decode a deferred picture on another thread, so that its first drawing need not.</summary>
    public void DecodeAhead()
    {
        if (encoded is not null)
            decoding ??= BeginDecoding(encoded);
    }

    public Color GetPixel(int x, int y)
    {
        var pixel = Pixels.AsSpan(OffsetOf(x, y), 4);
        return Color.FromBytes(pixel[0], pixel[1], pixel[2], pixel[3]);
    }

    public void SetPixel(int x, int y, Color color)
    {
        var value = color.ToSkia();
        var pixel = Pixels.AsSpan(OffsetOf(x, y), 4);
        pixel[0] = value.Red;
        pixel[1] = value.Green;
        pixel[2] = value.Blue;
        pixel[3] = value.Alpha;
        DropImage();
    }

    /// <summary>All pixels, row by row from the bottom.</summary>
    public Color[] GetPixels()
    {
        var colors = new Color[Width * Height];
        for (var i = 0; i < colors.Length; i++)
            colors[i] = GetPixel(i % Width, i / Width);
        return colors;
    }

    public void SetPixels(ReadOnlySpan<Color> colors)
    {
        ArgumentOutOfRangeException.ThrowIfNotEqual(colors.Length, Width * Height);
        for (var i = 0; i < colors.Length; i++)
            SetPixel(i % Width, i / Width, colors[i]);
    }

    public void Fill(Color color)
    {
        SetPixel(0, Height - 1, color);
        var all = MemoryMarshal.Cast<byte, uint>(Pixels.AsSpan());
        all.Fill(all[0]);
    }

    /// <summary>Replaces the whole picture, as a video does for each frame, and takes the image over.</summary>
    public void Replace(SKImage next)
    {
        DropImage();
        image = next;
        pixels = null;
        encoded = null;
        Width = next.Width;
        Height = next.Height;
        isFleeting = true;
    }

    public byte[] ToPng() => Encode(SKEncodedImageFormat.Png, 100);

    public byte[] ToJpeg(int quality = 90) => Encode(SKEncodedImageFormat.Jpeg, Math.Clamp(quality, 1, 100));

    /// <summary>Frees the memory at once; graphics that still show the picture draw nothing.</summary>
    public void Dispose()
    {
        DropImage();
        pixels = null;
        encoded = null;
        IsDisposed = true;
    }

    /// <summary>The copy to draw when it is shown that wide. One that is replaced at once is not worth a copy.</summary>
    internal Texture ShrunkTo(float width) =>
        width * MostShrinking < Width && Math.Min(Width, Height) >= SmallestHalved && !isFleeting ? Half.ShrunkTo(width) : this;

    internal static Texture Paint(int width, int height, Action<SKCanvas> draw)
    {
        using var surface = SKSurface.Create(new SKImageInfo(Math.Max(1, width), Math.Max(1, height)));
        draw(surface.Canvas);
        return new Texture(surface.Snapshot());
    }

    internal SKShader Shader(bool repeat) => repeat
        ? repeating ??= Image.ToShader(SKShaderTileMode.Repeat, SKShaderTileMode.Repeat, Plain)
        : clamped ??= Image.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, Plain);

    static Lazy<SKImage?> BeginDecoding(Func<byte[]> read)
    {
        var result = new Lazy<SKImage?>(() => PictureFile.Decode(read()));
        Task.Run(() => result.Value);
        return result;
    }

    static SKImage Chequer(int width, int height)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        using var paint = new SKPaint { Color = SKColors.Magenta };
        surface.Canvas.Clear(SKColors.Black);
        surface.Canvas.DrawRect(0, 0, width / 2f, height / 2f, paint);
        surface.Canvas.DrawRect(width / 2f, height / 2f, width, height, paint);
        return surface.Snapshot();
    }

    SKImage DecodeDeferred()
    {
        var decoded = decoding is null ? PictureFile.Decode(encoded!()) : decoding.Value;
        encoded = null;
        decoding = null;
        if (decoded is not null)
            return decoded;
        Stage.CurrentOrNull?.Warn($"The picture {Name} cannot be read.");
        return Chequer(Width, Height);
    }

    byte[] ReadPixels()
    {
        var bytes = GC.AllocateArray<byte>(Width * Height * 4, pinned: true);
        if (image is not null || encoded is not null)
            Image.ReadPixels(PixelFormat, Marshal.UnsafeAddrOfPinnedArrayElement(bytes, 0));
        return bytes;
    }

    int OffsetOf(int x, int y) => (uint)x < Width && (uint)y < Height
        ? ((Height - 1 - y) * Width + x) * 4
        : throw new ArgumentOutOfRangeException(null, $"Pixel {x},{y} lies outside {Width} × {Height}.");

    byte[] Encode(SKEncodedImageFormat format, int quality)
    {
        using var data = Image.Encode(format, quality);
        return data.ToArray();
    }

    void DropImage()
    {
        repeating?.Dispose();
        clamped?.Dispose();
        Array.ForEach(pieces ?? [], piece => piece.Dispose());

        // Its pieces share its pixels, which go with the last that is still shown.
        if (pieces is null)
            image?.Dispose();
        half?.Dispose();
        reduced?.Dispose();
        image = null;
        decoding = null;
        repeating = null;
        clamped = null;
        half = null;
        reduced = null;
        pieces = null;
    }
}
