using SkiaSharp;

namespace Vesk.Songs;

/// <summary>A stretch of the keyboard, with a hand for each part that has finger numbers.</summary>
public sealed class KeysActor : Actor
{
    const float BlackShare = 0.58f;

    readonly int[] whites;

    public KeysActor(Entrance entrance) : base(entrance, SKRect.Create(40, 24, 1200, 396))
    {
        var (low, high) = Line.Words is [var from, var to] ? (Line.Pitch(from), Line.Pitch(to)) : (53, 76);
        whites = [.. Enumerable.Range(low, high - low + 1).Where(key => !IsBlack(key))];
    }

    float KeyWidth => (Place.Width - 40) / whites.Length;

    float KeyTop => Place.Top + 26;

    float KeyLength => Math.Min(Place.Height - 46, KeyWidth * 4);

    List<(Hand Hand, Motion Motion)> Hands => field ??=
    [
        .. Shot.Touches.SelectMany(touch => touch.Stops.Where(stop => stop.Finger > 0)
            .Select(stop => touch with { Stops = [stop] }))
            .GroupBy(touch => touch.Stops[0].IsLeftHand)
            .Select(part => Plan(new Hand(part.Key ? -1 : 1, -1, KeyWidth / 80), [.. part])),
    ];

    public static string NameOf(int key) => IsBlack(key) ? NameOf(key - 1) + "#" : $"{Spelling.Of(key, 0).Letter}";

    protected override void Draw(Easel easel, double time)
    {
        easel.Window(Place, Palette.Paper, Palette.Edge);
        easel.Box(Place with { Bottom = KeyTop + KeyLength + 22 }, 0, 0xFFF17A24);
        easel.Box(SKRect.Create(Place.Left + 14, KeyTop - 6, Place.Width - 28, KeyLength + 16), 12, Palette.Ink);
        foreach (var key in Enumerable.Range(whites[0], whites[^1] - whites[0] + 1).OrderBy(IsBlack))
            DrawKey(easel, key, time);
        foreach (var (hand, motion) in Hands)
            hand.Draw(easel, motion.At(time), finger => (Palette.Finger(finger + 1), $"{finger + 1}"));
    }

    static bool IsBlack(int key) => key % 12 is 1 or 3 or 6 or 8 or 10;

    float X(int key) => Place.Left + 20 + KeyWidth * (whites.Count(white => white < key) + (IsBlack(key) ? 0 : 0.5f));

    void DrawKey(Easel easel, int key, double time)
    {
        var tone = Shot.Tones.FindLast(tone => tone.Stop.Pitch == key && tone.Time <= time && time < tone.End - 0.08);
        var (width, length) = IsBlack(key) ? (KeyWidth * 0.6f, KeyLength * BlackShare) : (KeyWidth - 4, KeyLength);
        var isLit = tone != null || Shot.IsLit(key, time);
        var face = tone is { Stop.Finger: > 0 } ? Palette.Finger(tone.Stop.Finger)
            : isLit ? Palette.Yellow
            : IsBlack(key) ? Palette.Ink : Palette.White;
        var box = SKRect.Create(X(key) - width / 2, KeyTop, width, tone == null ? length - 6 : length);
        easel.Card(box, face, IsBlack(key) ? Palette.Night : tone == null ? Palette.Edge : Palette.Ink, radius: 8);
        if (isLit && !IsBlack(key))
        {
            easel.Text(NameOf(key), X(key), KeyTop + KeyLength * (Hands.Count > 0 ? 0.66f : 0.85f), KeyWidth * 0.45f,
                Palette.Ink);
        }
    }

    (Hand, Motion) Plan(Hand hand, List<Touch> touches)
    {
        var motion = new Motion(Pose(hand, touches[0].Stops[0], pressed: false));
        foreach (var touch in touches)
        {
            motion.Reach(touch.Time, Pose(hand, touch.Stops[0], pressed: true), travel: 0.15);
            motion.Reach(touch.End - 0.12, Pose(hand, touch.Stops[0], pressed: false), travel: 0.1);
        }
        return (hand, motion);
    }

    /// <summary>Five fingers over five neighbouring keys, one of them on the key that is played.</summary>
    SKPoint[] Pose(Hand hand, Stop stop, bool pressed)
    {
        var middle = X(stop.Pitch) + (3 - stop.Finger) * hand.Side * KeyWidth;
        var front = KeyTop + KeyLength;
        SKPoint[] pose =
        [
            .. Enumerable.Range(-2, Hand.Fingers)
                .Select(step => new SKPoint(middle + step * hand.Side * KeyWidth, front - 42 + 7 * step * step)),
            new(middle + hand.Side * KeyWidth * 0.2f, front + 105 * hand.Size),
        ];
        if (pressed)
        {
            pose[stop.Finger - 1].Y = IsBlack(stop.Pitch)
                ? KeyTop + KeyLength * (BlackShare - 0.1f)
                : pose[stop.Finger - 1].Y - 16;
        }
        return pose;
    }
}
