using SkiaSharp;

namespace Vesk.Songs;

/// <summary>Draws a hand from a pose: five fingertips from the thumb on, then the middle of the palm.</summary>
/// <param name="Side">1 when the thumb is on the left, else -1.</param>
/// <param name="Reach">1 when the fingers point down, else -1.</param>
public sealed record Hand(int Side, int Reach, float Size = 1)
{
    public const int Fingers = 5;
    public const int Palm = 5;

    const float FingerWidth = 42;

    static readonly SKColor Skin = 0xFFF7C197;
    static readonly SKColor Shade = 0xFFD9935F;
    static readonly SKColor Nail = 0xFFFDE0C6;
    static readonly SKColor Sleeve = 0xFFF0625D;
    static readonly SKPoint[] Knuckles = [new(-62, -22), new(-66, 42), new(-22, 50), new(22, 48), new(64, 38)];
    static readonly SKPoint[] Spread = [new(-160, 50), new(-88, 165), new(-26, 184), new(34, 172), new(92, 135)];

    /// <summary>Behind the neck the thumb is not seen.</summary>
    public bool HidesThumb { get; init; }

    /// <summary>Keeps fingers apart that lie side by side.</summary>
    public bool OutlinesFingers { get; init; }

    /// <param name="length">1 for stretched fingers, less for curled ones.</param>
    public SKPoint[] Pose(SKPoint palm, float length) =>
        [.. Spread.Select((tip, finger) => From(palm, Motion.Between(Knuckles[finger], tip, length))), palm];

    /// <param name="mark">The colour and sign on a fingertip; null leaves a plain nail.</param>
    public void Draw(Easel easel, SKPoint[] pose, Func<int, (SKColor Color, string Sign)?> mark)
    {
        var palm = pose[Palm];
        var first = HidesThumb ? 1 : 0;
        foreach (var (color, grow) in ((SKColor, float)[])[(Shade, 7), (Skin, 0)])
        {
            easel.Line(palm, From(palm, new(24, -130)), (122 + grow) * Size, color);
            easel.Box(Easel.Around(palm.X, palm.Y, (176 + grow) * Size, (150 + grow) * Size), 56 * Size, color);
            for (var finger = first; finger < Fingers; finger++)
                DrawFinger(easel, pose, finger, (FingerWidth + grow) * Size, color);
        }
        if (OutlinesFingers)
            OutlineFingers(easel, pose);
        var cuff = From(palm, new(28, -205));
        easel.Box(Easel.Around(cuff.X, cuff.Y, 150 * Size, 144 * Size), 22 * Size, Sleeve);

        for (var finger = first; finger < Fingers; finger++)
        {
            var (color, sign) = mark(finger) ?? (Nail, "");
            easel.Disc(pose[finger].X, pose[finger].Y, (color == Nail ? 12 : 19) * Size, color);
            easel.Text(sign, pose[finger].X, pose[finger].Y, 27 * Size, color == Palette.Finger(2) ? Palette.White : Palette.Ink);
        }
    }

    void OutlineFingers(Easel easel, SKPoint[] pose)
    {
        for (var finger = 1; finger < Fingers; finger++)
        {
            DrawFinger(easel, pose, finger, (FingerWidth + 7) * Size, Shade);
            DrawFinger(easel, pose, finger, FingerWidth * Size, Skin);
        }
        easel.Box(Easel.Around(pose[Palm].X, pose[Palm].Y, 176 * Size, 124 * Size), 48 * Size, Skin);
    }

    void DrawFinger(Easel easel, SKPoint[] pose, int finger, float width, SKColor color)
    {
        var (root, tip) = (From(pose[Palm], Knuckles[finger]), pose[finger]);
        easel.Curve(root, new SKPoint(float.Lerp(root.X, tip.X, 0.75f), float.Lerp(root.Y, tip.Y, 0.4f)), tip, width, color);
    }

    SKPoint From(SKPoint palm, SKPoint offset) => palm + new SKPoint(offset.X * Side * Size, offset.Y * Reach * Size);
}
