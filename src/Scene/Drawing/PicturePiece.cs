using SkiaSharp;

namespace Vesk.Scene;

/// <summary>
/// A part of a decoded picture that is small enough to reach the graphics card within a frame. It shares the picture's pixels.
/// </summary>
sealed class PicturePiece(SKImage whole, SKRectI cell) : IDisposable
{
    const int LongestSide = 384;

    // A rim of the neighbours' pixels lets the filter pass smoothly from one piece to the next.
    readonly SKRectI rimmed = SKRectI.Intersect(SKRectI.Inflate(cell, 1, 1), SKRectI.Create(whole.Width, whole.Height));
    readonly SKSize wholeSize = new(whole.Width, whole.Height);

    /// <summary>Where it lies, in shares of the picture from its upper left.</summary>
    public SKRect Place { get; } = new(
        (float)cell.Left / whole.Width, (float)cell.Top / whole.Height,
        (float)cell.Right / whole.Width, (float)cell.Bottom / whole.Height);

    public bool IsSent { get; private set; }

    /// <summary>Null until it is sent, and for a piece that is all transparent.</summary>
    public SKImage? Image { get; private set; }

    public static PicturePiece[] Cut(SKImage whole)
    {
        var columns = (whole.Width - 1) / LongestSide + 1;
        var rows = (whole.Height - 1) / LongestSide + 1;
        return [..
            from row in Enumerable.Range(0, rows)
            from column in Enumerable.Range(0, columns)
            select new PicturePiece(whole, new SKRectI(
                whole.Width * column / columns, whole.Height * row / rows,
                whole.Width * (column + 1) / columns, whole.Height * (row + 1) / rows))];
    }

    /// <summary>Makes the image, which the caller draws in this frame, and says how many pixels that uploads.</summary>
    public int Send()
    {
        IsSent = true;
        using var all = whole.PeekPixels();
        if (IsClear(all))
            return 0;
        using var own = all.ExtractSubset(rimmed);

        // A still of the screen may go on showing it when everybody else has forgotten the picture.
        Image = SKImage.FromPixels(own, static (_, _) => { }, whole);
        return rimmed.Width * rimmed.Height;
    }

    /// <summary>The pixels of <see cref="Image"/> that show these shares of the picture.</summary>
    public SKRect PixelsOf(SKRect shares) => new(
        shares.Left * wholeSize.Width - rimmed.Left, shares.Top * wholeSize.Height - rimmed.Top,
        shares.Right * wholeSize.Width - rimmed.Left, shares.Bottom * wholeSize.Height - rimmed.Top);

    public void Dispose() => Image?.Dispose();

    bool IsClear(SKPixmap all)
    {
        var bytes = all.GetPixelSpan();
        var rowBytes = all.RowBytes;
        var pixelBytes = all.BytesPerPixel;
        for (var row = rimmed.Top; row < rimmed.Bottom; row++)
        {
            if (bytes.Slice(row * rowBytes + rimmed.Left * pixelBytes, rimmed.Width * pixelBytes).ContainsAnyExcept((byte)0))
                return false;
        }
        return true;
    }
}
