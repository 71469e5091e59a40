using SkiaSharp;

namespace Vesk.Songs;

/// <summary>
/// The hand on a neck as one sees it from the front: palm and thumb lie behind the neck, and the fingers come over its edge.
/// </summary>
public static class FrettingHand
{
    const float Edge = BoardActor.NeckHalf;
    const float Size = 1.3f;
    const float KnuckleGap = 66;
    const float ThumbWidth = 58;
    const float ThumbHeight = 72;
    const string Back = "M-152 30C-150 -32 -96 -48 0 -50C96 -48 150 -32 148 30"
        + "C146 100 112 150 96 200V420H-96L-92 200C-112 150 -150 100 -152 30Z";

    /// <summary>How much of the way each finger goes along when another one reaches for a string.</summary>
    static readonly float[] Followers = [0.56f, 0.66f, 0.62f, 0.46f];

    /// <summary>Where the palm lies when a finger lies straight across the neck at x.</summary>
    public static float PalmBelow(int finger, float x) => x + (2.5f - finger) * KnuckleGap;

    /// <summary>A pose like those of <see cref="Hand"/>, in which no finger presses yet.</summary>
    /// <param name="furthest">The height of the furthest string that one of them is to press.</param>
    public static SKPoint[] Pose(float palm, float thumb, float furthest)
    {
        var reach = Edge - furthest;
        return
        [
            new(thumb, -Edge),
            .. Followers.Select((share, index) => new SKPoint(
                palm + (index - 1.5f) * KnuckleGap * (1.3f + 0.4f * reach / Edge),
                Edge - 10 - share * reach)),
            new(palm, Edge + 108 - 46 * reach / Edge),
        ];
    }

    public static void DrawThumb(Easel easel, SKPoint[] pose)
    {
        using var kept = easel.Keep();
        easel.Canvas.ClipRect(SKRect.Create(pose[0].X - ThumbWidth, -Edge - ThumbHeight, 2 * ThumbWidth, ThumbHeight));
        easel.Box(Easel.Around(pose[0].X + 5, 8 - Edge, ThumbWidth, ThumbHeight), ThumbWidth / 2, Hand.Shade);
        easel.Box(Easel.Around(pose[0].X, -Edge, ThumbWidth, ThumbHeight), ThumbWidth / 2, Hand.Skin);
    }

    /// <param name="mark">The colour and sign on a fingertip that presses.</param>
    public static void Draw(Easel easel, SKPoint[] pose, Func<int, (SKColor Color, string Sign)?> mark)
    {
        var palm = pose[Hand.Palm];
        using (easel.Keep())
        {
            easel.Canvas.ClipRect(SKRect.Create(palm.X - 500, Edge, 1000, 1000));
            easel.Canvas.Translate(palm);
            easel.Canvas.RotateDegrees(-10);
            easel.Shape(Back, Hand.Skin);
            Hand.DrawSleeve(easel, new SKRect(-110, 215, 110, 1000));
        }
        for (var finger = Hand.Fingers - 1; finger > 0; finger--)
        {
            var root = palm + new SKPoint((finger - 2.5f) * KnuckleGap, 4 * Math.Abs(finger - 2.3f));
            var along = pose[finger] - root;
            Hand.DrawFinger(easel, root, root + new SKPoint(0.25f * along.X, 0.55f * along.Y), pose[finger], Size);
        }
        for (var finger = Hand.Fingers - 1; finger > 0; finger--)
            Hand.DrawMark(easel, pose[finger], mark(finger), Size);
    }
}
