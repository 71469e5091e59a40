using SkiaSharp;

namespace Vesk.Songs;

/// <summary>Draws a hand from a pose: five fingertips from the thumb on, then the middle of the palm.</summary>
/// <param name="Side">1 when the thumb is on the left, else -1.</param>
/// <param name="Reach">1 when the fingers point down, else -1.</param>
public sealed record Hand(int Side, int Reach, float Size = 1)
{
    public const int Fingers = 5;
    public const int Palm = 5;

    /// <summary>After the palm a pose may say by how many degrees the hand is turned about its wrist, and the arm.</summary>
    public const int Turn = 6;

    const float WristLength = 150;
    const float WristWidth = 100;
    const float RootWidth = 60;
    const float TipWidth = 44;
    const float Thickness = 8;
    const float ShortestWithJoint = 130;
    const string PalmOutline = "M82 -41C48 -89 -32 -105 -82 -69C-112 -41 -108 25 -72 65C-18 101 48 101 76 75C108 43 110 1 82 -41Z";
    const string PalmLines = "M-62 22Q-8 -2 70 30M-66 10Q-16 -2 -12 -66";

    public static readonly SKColor Skin = 0xFFF7C197;
    public static readonly SKColor Shade = 0xFFE3A277;

    static readonly SKColor Nail = 0xFFFFDDBB;
    static readonly SKColor Sleeve = 0xFFFF6454;
    static readonly SKColor Cuff = 0xFFFF8A78;
    static readonly SKPoint[] Knuckles = [new(-50, -8), new(-56, 34), new(-14, 44), new(28, 42), new(64, 26)];
    static readonly SKPoint[] Spread = [new(-186, 110), new(-104, 250), new(-30, 300), new(42, 280), new(112, 226)];

    /// <summary>Whether the thumb can be seen to pass below palm and fingers.</summary>
    public bool PassesThumb { get; init; }

    /// <summary>Whether one looks into the palm, and so sees no nails.</summary>
    public bool ShowsPalm { get; init; }

    /// <summary>More than 1 for a hand that lies open.</summary>
    public float Breadth { get; init; } = 1;

    /// <summary>Where the forearm comes from, seen from the palm.</summary>
    public SKPoint Arm { get; init; } = new(0.74f, -0.68f);

    /// <param name="length">1 for stretched fingers, less for curled ones.</param>
    public SKPoint[] Pose(SKPoint palm, float length) =>
        [.. Spread.Select((tip, finger) => From(palm, Motion.Between(Knuckles[finger], tip, length))), palm, default];

    /// <param name="mark">The colour and sign on a fingertip; null leaves a plain nail.</param>
    public void Draw(Easel easel, SKPoint[] pose, Func<int, (SKColor Color, string Sign)?> mark)
    {
        DrawForearm(easel, pose);
        using var turned = Turned(easel, pose);
        easel.Line(pose[Palm], WristOf(pose[Palm]), WristWidth * Size, Skin);
        if (PassesThumb)
        {
            DrawFinger(easel, pose, 0);
            DrawMark(easel, pose[0], mark(0), Size);
        }
        for (var finger = Fingers - 1; finger > 0; finger--)
            DrawFinger(easel, pose, finger);
        using (easel.Keep())
        {
            easel.Canvas.Translate(pose[Palm].X, pose[Palm].Y + Thickness * Size);
            easel.Canvas.Scale(Side * Size * Breadth, Reach * Size);
            easel.Shape(PalmOutline, Shade);
            easel.Canvas.Translate(0, -Thickness * Reach);
            easel.Shape(PalmOutline, Skin);
            if (ShowsPalm)
                easel.Stroke(PalmLines, 5, Shade);
        }
        if (!PassesThumb)
            DrawFinger(easel, pose, 0);
        for (var finger = PassesThumb ? 1 : 0; finger < Fingers; finger++)
            DrawMark(easel, pose[finger], mark(finger), Size);
    }

    /// <summary>Until it is disposed, what is drawn turns with the hand about its wrist.</summary>
    public SKAutoCanvasRestore Turned(Easel easel, SKPoint[] pose)
    {
        var kept = easel.Keep();
        var wrist = WristOf(pose[Palm]);
        easel.Canvas.RotateDegrees(pose.ElementAtOrDefault(Turn).X, wrist.X, wrist.Y);
        return kept;
    }

    public SKPoint WristOf(SKPoint palm) => From(palm, new(WristLength * Arm.X / Arm.Length, WristLength * Arm.Y / Arm.Length));

    public static void DrawMark(Easel easel, SKPoint tip, (SKColor Color, string Sign)? mark, float size)
    {
        if (mark is not (var color, var sign))
            return;
        easel.Disc(tip.X, tip.Y, 22 * size, color);
        easel.Text(sign, tip.X, tip.Y, 32 * size, color == Palette.Finger(2) ? Palette.White : Palette.Ink);
    }

    /// <param name="arm">Below the wrist.</param>
    public static void DrawSleeve(Easel easel, SKRect arm)
    {
        easel.Box(arm, 0, Sleeve);
        easel.Box(new SKRect(arm.Left - 8, arm.Top - 12, arm.Right + 8, arm.Top + 26), 8, Cuff);
    }

    /// <summary>Draws the shine around a finger that the hand is then drawn over.</summary>
    public void Light(Easel easel, SKPoint[] pose, int finger, SKColor color)
    {
        const float FromPalm = 0.35f;
        var (root, pull) = Bones(pose, finger);
        var bend = Motion.Between(pull, pose[finger], FromPalm);
        easel.Taper(Motion.Between(Motion.Between(root, pull, FromPalm), bend, FromPalm), bend, pose[finger],
            (RootWidth + 34) * Size, (TipWidth + 40) * Size, color);
    }

    void DrawForearm(Easel easel, SKPoint[] pose)
    {
        using var kept = easel.Keep();
        easel.Canvas.Translate(WristOf(pose[Palm]));
        easel.Canvas.RotateRadians(MathF.Atan2(Arm.Y * Reach, Arm.X * Side));
        easel.Canvas.RotateDegrees(pose.ElementAtOrDefault(Turn).Y);
        easel.Canvas.Scale(Size);
        easel.Box(new SKRect(-WristWidth / 2, -WristWidth / 2, 100, WristWidth / 2), WristWidth / 2, Skin);
        easel.Box(new SKRect(65, -69, 1050, 69), 0, Sleeve);
        easel.Box(new SKRect(50, -77, 88, 77), 8, Cuff);
    }

    void DrawFinger(Easel easel, SKPoint[] pose, int finger)
    {
        var (root, pull) = Bones(pose, finger);
        DrawFinger(easel, root, pull, pose[finger], Size, ShowsPalm);
    }

    /// <summary>Where a finger begins, and towards where it is bent.</summary>
    (SKPoint Root, SKPoint Pull) Bones(SKPoint[] pose, int finger)
    {
        var root = From(pose[Palm], new(Knuckles[finger].X * Breadth, Knuckles[finger].Y));
        var along = pose[finger] - root;

        // Fingers bend away from the thumb, the thumb away from the palm.
        var outward = (finger == 0 ? 0.28f : -0.14f) * Side * Reach;
        return (root, root + new SKPoint(0.4f * along.X + outward * along.Y, 0.4f * along.Y - outward * along.X));
    }

    /// <param name="pull">Towards where the finger is bent.</param>
    public static void DrawFinger(Easel easel, SKPoint root, SKPoint pull, SKPoint tip, float size, bool showsPalm = false)
    {
        var drop = new SKPoint(Thickness / 2 * size, Thickness * size);
        easel.Taper(root + drop, pull + drop, tip + drop, RootWidth * size, TipWidth * size, Shade);
        easel.Taper(root, pull, tip, RootWidth * size, TipWidth * size, Skin);

        using var kept = easel.Keep();
        easel.Canvas.Translate(tip);
        easel.Canvas.RotateRadians(MathF.Atan2(tip.Y - pull.Y, tip.X - pull.X));
        easel.Canvas.Scale(size);
        if (!showsPalm)
            easel.Box(Easel.Around(2, 0, 32, 24), 12, Nail);
        if ((tip - root).Length > ShortestWithJoint * size)
            easel.Stroke("M-60 -13Q-54 0 -60 13", 4, Shade);
    }

    SKPoint From(SKPoint palm, SKPoint offset) => palm + new SKPoint(offset.X * Side * Size, offset.Y * Reach * Size);
}
