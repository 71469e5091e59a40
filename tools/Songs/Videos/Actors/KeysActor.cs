using SkiaSharp;

namespace Vesk.Songs;

/// <summary>A stretch of the keyboard, with a hand for each part that has finger numbers.</summary>
public sealed class KeysActor : InstrumentActor
{
    const float BlackShare = 0.6f;
    const float Top = 62;
    const float Proportion = 4.4f;
    const float Arch = 45;

    /// <summary>Seconds between two keys of one hand.</summary>
    const double Lift = 0.2;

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
            .GroupBy(stop => stop.IsLeftHand, (_, stops) => touch with { Stops = [.. stops] }))
            .GroupBy(touch => touch.Stops[0].IsLeftHand)
            .Select(part => Plan(new Hand(part.Key ? -1 : 1, -1, KeyWidth / 92)
            {
                Arm = new(0.2f, -1),
                Breadth = 1.4f,
                PassesThumb = true,
            }, [.. part])),
    ];

    public static string NameOf(int key) => IsBlack(key) ? NameOf(key - 1) + "♯" : $"{Spelling.Of(key, 0).Letter}";

    public override object ViewAt(double time) => this;

    public override void DrawStill(Easel easel, double time)
    {
        var view = Film.View;
        var front = KeyTop + KeyLength;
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

        // Of a broad key the finger covers all but what lies between the black ones.
        var nameAt = !HasHands ? 0.85f : KeyLength > 3 * KeyWidth ? 0.66f : 0.22f;
        if (isLit && !IsBlack(key))
            easel.Text(NameOf(key), X(key), KeyTop + KeyLength * nameAt, KeyWidth * 0.4f, Palette.Ink);
    }

    (Hand, Motion) Plan(Hand hand, List<Touch> touches)
    {
        var places = Lie(hand, touches[0].Stops[0]);
        var last = touches[0];
        var motion = new Motion(Pose(hand, places));
        foreach (var (touch, next) in touches.Zip(touches.Skip(1).Append(touches[^1])))
        {
            if (Crosses(hand, last, touch))
            {
                // The finger that played last stays on its key until the next one has reached its own. Only then the hand follows.
                var crossed = Cross(hand, last.Stops[0], touch.Stops[0]);
                places = Lie(hand, touch.Stops[0]);
                motion.Reach(touch.Time - 0.06, Pose(hand, crossed, last.Stops, Arch), travel: 0.6 * last.Length);
                motion.Reach(touch.Time, Pose(hand, crossed, touch.Stops, Arch), travel: 0.06);
                motion.Reach(touch.Time + Math.Min(0.6, touch.Length / 2), Pose(hand, places, touch.Stops), travel: 0.3);
            }
            else
            {
                places = touch.Stops.Aggregate(places, (lying, stop) => Stretch(hand, lying, last.Stops[0], stop));
                motion.Reach(touch.Time, Pose(hand, places, touch.Stops), travel: Lift);
            }
            if (!Crosses(hand, touch, next))
                motion.Reach(touch.End - Lift, Pose(hand, places), travel: 0.1);
            last = touch;
        }
        return (hand, motion);
    }

    /// <summary>Whether the thumb passes below the hand, or the hand over its thumb, to a key nearby. After a rest the hand just moves.</summary>
    bool Crosses(Hand hand, Touch from, Touch to)
    {
        var last = from.Stops[0];
        var next = to.Stops[0];
        var keys = (X(next.Pitch) - X(last.Pitch)) * hand.Side / KeyWidth;
        return to.Time - from.End < Lift && (last.Finger == 1 || next.Finger == 1) && (next.Finger - last.Finger) * keys < 0 && Math.Abs(keys) < 2.5f;
    }

    /// <summary>Five fingers over five neighbouring keys, one of them on the key that is played.</summary>
    float[] Lie(Hand hand, Stop stop) =>
        [.. Enumerable.Range(1, Hand.Fingers).Select(finger => X(stop.Pitch) + (finger - stop.Finger) * hand.Side * KeyWidth)];

    /// <summary>The fingers beyond the thumb make room for it.</summary>
    float[] Cross(Hand hand, Stop last, Stop next)
    {
        var (thumb, finger) = next.Finger == 1 ? (next, last) : (last, next);
        var places = Lie(hand, finger);
        for (var beyond = finger.Finger; beyond < Hand.Fingers; beyond++)
            places[beyond] += hand.Side * KeyWidth;
        places[0] = X(thumb.Pitch);
        return places;
    }

    /// <summary>A finger reaches for its key while the thumb stays, or takes the hand along when that is too far.</summary>
    float[] Stretch(Hand hand, float[] places, Stop last, Stop stop)
    {
        if (Math.Abs(places[stop.Finger - 1] - X(stop.Pitch)) < 1)
            return places;
        var keys = (X(stop.Pitch) - places[0]) * hand.Side / KeyWidth;
        var wider = keys - (stop.Finger - 1);
        if (stop.Finger == 1 || stop.Finger == last.Finger || wider is < 0 or > 2)
            return Lie(hand, stop);
        return
        [
            .. Enumerable.Range(1, Hand.Fingers).Select(finger => finger < stop.Finger
                ? places[0] + (finger - 1) * keys / (stop.Finger - 1) * hand.Side * KeyWidth
                : X(stop.Pitch) + (finger - stop.Finger) * hand.Side * KeyWidth),
        ];
    }

    /// <param name="arch">How far the fingers lie up the keys, to let the thumb pass.</param>
    SKPoint[] Pose(Hand hand, float[] places, Stop[]? pressed = null, float arch = 0)
    {
        var front = KeyTop + KeyLength;
        SKPoint[] pose =
        [
            .. places.Select((place, finger) =>
                new SKPoint(place, front - 42 + 7 * (finger - 2) * (finger - 2) - (finger > 0 ? arch * hand.Size : 0))),
            new(places.Average() + hand.Side * KeyWidth * 0.2f, front + 105 * hand.Size),
        ];
        foreach (var stop in pressed ?? [])
        {
            pose[stop.Finger - 1].Y = IsBlack(stop.Pitch)
                ? KeyTop + KeyLength * (BlackShare - 0.1f)
                : pose[stop.Finger - 1].Y - 16;
        }
        return pose;
    }
}
