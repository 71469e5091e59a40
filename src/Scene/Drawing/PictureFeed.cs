using SkiaSharp;

namespace Vesk.Scene;

/// <summary>
/// Brings large pictures to the graphics card a few pieces a frame, those in view first and then those around it. No frame of
/// a window waits for a huge picture: where a piece is missing, another copy of the picture stands in.
/// </summary>
sealed class PictureFeed
{
    const int HugePicture = 600_000;
    const int PixelsEachFrame = 350_000;
    const int PixelsAheadEachFrame = 100_000;

    readonly List<(SKImage Image, SKRect Source, SKRect Place)> patches = [];
    readonly List<(Texture Copy, SKRect Shares)> expected = [];
    readonly List<Texture> copies = [];
    int sentPixels;

    public void BeginFrame() => sentPixels = 0;

    /// <summary>What to draw so that these shares of a picture are covered; it holds until the next call.</summary>
    public List<(SKImage Image, SKRect Source, SKRect Place)> Cover(Texture texture, Texture wanted, SKRect shares)
    {
        patches.Clear();
        texture.ListStandIns(wanted, copies);

        // Most pictures of a new screen are of middling size, and would flicker if they came blurred at first.
        var mustWait = wanted.Area < HugePicture && !texture.WasNeededBeside(wanted);
        if (!mustWait)
            wanted.DecodeAhead();
        if (mustWait || wanted.IsDecoded)
        {
            foreach (var piece in wanted.Pieces)
            {
                if (!piece.IsSent && piece.Place.IntersectsWith(shares) && (mustWait || sentPixels < PixelsEachFrame))
                    sentPixels += piece.Send();
            }
        }
        Cover(0, new SKRect(0, 0, 1, 1), shares);
        return patches;
    }

    public void ForgetExpected() => expected.Clear();

    /// <summary>These shares of a picture may come into view soon.</summary>
    public void Expect(Texture texture, float shownWidth, SKRect shares)
    {
        var wanted = texture.ForWidth(shownWidth);
        if (wanted.Area >= HugePicture)
            texture.ForWidth(0).DecodeAhead();
        wanted.DecodeAhead();
        if (wanted.HasReductions)
            expected.Add((wanted, shares));
    }

    /// <summary>
    /// In a frame with time to spare, draws expected pieces into a corner, which the caller then clears. False when there are
    /// none.
    /// </summary>
    public bool SendAhead(SKCanvas canvas, Rect viewport)
    {
        var before = sentPixels;
        var corner = SKRect.Create(viewport.X, viewport.Y, 1, 1);
        foreach (var (copy, shares) in expected)
        {
            if (sentPixels >= PixelsAheadEachFrame)
                break;
            if (copy.IsDisposed || !copy.IsDecoded)
                continue;
            foreach (var piece in copy.Pieces)
            {
                if (piece.IsSent || !piece.Place.IntersectsWith(shares) || sentPixels >= PixelsAheadEachFrame)
                    continue;
                sentPixels += piece.Send();
                if (piece.Image is { } image)
                    canvas.DrawImage(image, corner, SKSamplingOptions.Default);
            }
        }
        return sentPixels > before;
    }

    void Cover(int choice, SKRect gap, SKRect shares)
    {
        var copy = copies[choice];
        if (choice == copies.Count - 1)
        {
            var width = copy.Width;
            var height = copy.Height;
            patches.Add((copy.Image, new(gap.Left * width, gap.Top * height, gap.Right * width, gap.Bottom * height), gap));
            return;
        }
        if (!copy.IsCut)
        {
            Cover(choice + 1, gap, shares);
            return;
        }
        foreach (var piece in copy.Pieces)
        {
            if (!piece.Place.IntersectsWith(gap) || !piece.Place.IntersectsWith(shares))
                continue;
            var place = SKRect.Intersect(piece.Place, gap);
            if (!piece.IsSent)
                Cover(choice + 1, place, shares);
            else if (piece.Image is { } image)
                patches.Add((image, piece.PixelsOf(place), place));
        }
    }
}
