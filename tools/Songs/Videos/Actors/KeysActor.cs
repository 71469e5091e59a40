using SkiaSharp;

namespace Vesk.Songs;

/// <summary>A stretch of the keyboard, with a hand for each part that has finger numbers.</summary>
public sealed class KeysActor : InstrumentActor
{
    const float BlackShare = 0.6f;
    const float Top = 62;
    const float Proportion = 4.4f;

    static readonly SKColor Case = 0xFF2B3266;
    static readonly SKColor Felt = 0xFFBF3E1E;

    /// <summary>Where blocks and tiles stand, since the hands need the room below the keys.</summary>
    public static readonly SKRect Desk = SKRect.Create(220, 14, 840, 150);

    readonly int[] whites;

    public KeysActor(Entrance entrance) : base(entrance)
    {
        var (low, high) = Line.Words is [var from, var to] ? (Line.Pitch(from), Line.Pitch(to)) : (53, 76);
        whites = [.. Enumerable.Range(low, high - low + 1).Where(key => !IsBlack(key))];
    }

    float KeyWidth => Film.View.Width / whites.Length;

    float KeyTop => Line.Settings.ContainsKey("at") ? Place.Top + 26
        : Shot.Actors.Exists(other => other.Place == Desk) ? Desk.Bottom + 34
        : Top;

    float KeyLength => Math.Min((HasCompany ? Place.Bottom : 540) - KeyTop - (HasHands ? 60 : 0), KeyWidth * Proportion);

    bool HasHands => Shot.Touches.Exists(touch => touch.Stops.Any(stop => stop.Finger > 0));

    List<(Hand Hand, Motion Motion)> Hands => field ??=
    [
        .. Shot.Touches.SelectMany(touch => touch.Stops.Where(stop => stop.Finger > 0)
            .Select(stop => touch with { Stops = [stop] }))
            .GroupBy(touch => touch.Stops[0].IsLeftHand)
            .Select(part => Plan(new Hand(part.Key ? -1 : 1, -1, KeyWidth / 92) { Arm = new(0.2f, -1) }, [.. part])),
    ];

    public static string NameOf(int key) => IsBlack(key) ? NameOf(key - 1) + "#" : $"{Spelling.Of(key, 0).Letter}";

    public override object ViewAt(double time) => this;

    public override void DrawStill(Easel easel, double time)
    {
        var (view, front) = (Film.View, KeyTop + KeyLength);
        easel.Box(view with { Bottom = KeyTop }, 0, Case);
        easel.Box(view with { Top = KeyTop - 12, Bottom = KeyTop }, 0, Felt);
        easel.Box(view with { Top = KeyTop, Bottom = front + 14 }, 0, Palette.Night);
        easel.Box(view with { Top = front + 12, Bottom = front + 46 }, 0, Case);
        easel.Box(view with { Top = front + 12, Bottom = front + 20 }, 0, Palette.White.Faded(0.14));
    }

    protected override void Draw(Easel easel, double time)
    {
        foreach (var key in Enumerable.Range(whites[0], whites[^1] - whites[0] + 1).OrderBy(IsBlack))
            DrawKey(easel, key, time);
        foreach (var (hand, motion) in Hands)
            hand.Draw(easel, motion.At(time), finger => (Palette.Finger(finger + 1), $"{finger + 1}"));
    }

    static bool IsBlack(int key) => key % 12 is 1 or 3 or 6 or 8 or 10;

    float X(int key) => Film.View.Left + KeyWidth * (whites.Count(white => white < key) + (IsBlack(key) ? 0 : 0.5f));

    void DrawKey(Easel easel, int key, double time)
    {
        var tone = Shot.Tones.FindLast(tone => tone.Stop.Pitch == key && tone.Time <= time && time < tone.End - 0.08);
        var (width, length) = IsBlack(key) ? (KeyWidth * 0.6f, KeyLength * BlackShare) : (KeyWidth - 4, KeyLength);
        var isLit = tone != null || Shot.IsLit(key, time);
        var face = tone is { Stop.Finger: > 0 } ? Palette.Finger(tone.Stop.Finger)
            : isLit ? IsBlack(key) ? Palette.YellowEdge : Palette.Yellow
            : IsBlack(key) ? Palette.Ink : Palette.White;
        var box = SKRect.Create(X(key) - width / 2, KeyTop, width, tone == null ? length - 6 : length);
        if (IsBlack(key))
            easel.Box(SKRect.Inflate(box, 5, 5), 10, Palette.Night);
        easel.Card(box, face, IsBlack(key) ? Palette.Night : tone == null ? Palette.Edge : Palette.Ink, radius: 8);

        // On shorter keys the finger covers the name.
        if (isLit && !IsBlack(key) && KeyLength > 2 * KeyWidth)
        {
            easel.Text(NameOf(key), X(key), KeyTop + KeyLength * (HasHands ? 0.66f : 0.85f), KeyWidth * 0.45f,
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
