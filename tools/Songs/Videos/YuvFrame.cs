using System.Runtime.InteropServices;

namespace Vesk.Songs;

/// <summary>
/// Turns the frames of a film into the encoder's planes (BT.601, 4:2:0). Most of a frame is like the one before, so only the
/// tiles that differ are converted.
/// </summary>
public sealed class YuvFrame(int width, int height)
{
    const int TileWidth = 16;

    readonly uint[] before = new uint[width * height];
    readonly byte[] planes = new byte[width * height * 3 / 2];

    /// <param name="bgra">Opaque pixels; the width is a multiple of 16 and the height even.</param>
    public ReadOnlySpan<byte> Convert(ReadOnlySpan<byte> bgra)
    {
        var pixels = MemoryMarshal.Cast<byte, uint>(bgra);
        for (var row = 0; row < height; row += 2)
        {
            if (IsUnchanged(pixels, row * width, 2 * width))
                continue;
            for (var column = 0; column < width; column += TileWidth)
            {
                var corner = row * width + column;
                if (IsUnchanged(pixels, corner, TileWidth) && IsUnchanged(pixels, corner + width, TileWidth))
                    continue;
                ConvertTile(pixels, corner, row * width / 4 + column / 2);
                pixels.Slice(corner, TileWidth).CopyTo(before.AsSpan(corner));
                pixels.Slice(corner + width, TileWidth).CopyTo(before.AsSpan(corner + width));
            }
        }
        return planes;
    }

    bool IsUnchanged(ReadOnlySpan<uint> pixels, int start, int count) =>
        pixels.Slice(start, count).SequenceEqual(before.AsSpan(start, count));

    void ConvertTile(ReadOnlySpan<uint> pixels, int corner, int chroma)
    {
        for (var at = corner; at < corner + TileWidth; at += 2, chroma++)
        {
            int red = 0, green = 0, blue = 0;
            foreach (var index in (ReadOnlySpan<int>)[at, at + 1, at + width, at + width + 1])
            {
                var r = (byte)(pixels[index] >> 16);
                var g = (byte)(pixels[index] >> 8);
                var b = (byte)pixels[index];
                planes[index] = (byte)(16 + ((66 * r + 129 * g + 25 * b + 128) >> 8));
                red += r;
                green += g;
                blue += b;
            }
            planes[before.Length + chroma] = (byte)(128 + ((-38 * red - 74 * green + 112 * blue + 512) >> 10));
            planes[before.Length * 5 / 4 + chroma] = (byte)(128 + ((112 * red - 94 * green - 18 * blue + 512) >> 10));
        }
    }
}
