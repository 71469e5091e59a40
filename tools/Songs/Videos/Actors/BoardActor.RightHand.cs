using SkiaSharp;

namespace Vesk.Songs;

public sealed partial class BoardActor
{
    const string Plectrum = "coin";
    const double WindUp = 0.07;
    const float Curled = 0.62f;

    static readonly Hand Plucking = new(Side: 1, Reach: 1, Size: 0.9f);

    public override IEnumerable<string> Pictures => [Plectrum];

    Motion RightMotion => field ??= PlanRightHand();

    Motion PlanRightHand()
    {
        var motion = new Motion(Plucking.Pose(new(Hole + 50, -NeckHalf - 90), Curled));
        foreach (var touch in Shot.Touches.Where(touch => !touch.Has(Marks.Joined)))
        {
            var seconds = Math.Max(0.1, touch.Spread * touch.Stops.Length);
            motion.Reach(touch.Time - WindUp, RightPose(touch, after: false));
            motion.Reach(touch.Time + seconds, RightPose(touch, after: true), travel: seconds + WindUp);
        }
        return motion;
    }

    /// <summary>The hand just before a touch, or where it comes to rest.</summary>
    SKPoint[] RightPose(Touch touch, bool after)
    {
        var x = touch.Has(Marks.PalmMute) || touch.Manner == Manner.Bright ? Bridge - 90 : Hole + 50;
        if (touch.Has(Marks.Knock))
        {
            return Plucking.Pose(KnockPlace(touch) - new SKPoint(touch.Has(Marks.ThumbKnock) ? -144 : 0, after ? 50 : 100), after
                ? 1
                : Curled);
        }
        if (touch.Has(Marks.Chop))
            return Plucking.Pose(new(x, after ? -40 : -NeckHalf - 70), after ? 1 : Curled);
        if (!touch.Has(Marks.Down | Marks.Up | Marks.Roll))
            return PluckPose(touch, x, after);

        var isLow = after != touch.Has(Marks.Up);
        var y = isLow ? StringY(touch.Stops[^1].String) + 22 : StringY(touch.Stops[0].String) - 22;
        var pose = Plucking.Pose(new(x, y - 125), 0.45f);
        pose[0] = new(x - (touch.Has(Marks.Roll) ? 120 : 84), y - (touch.Has(Marks.Roll) ? 0 : 22));
        if (!touch.Has(Marks.Roll))
            pose[1] = new(x - 62, y);
        return pose;
    }

    SKPoint[] PluckPose(Touch touch, float x, bool after)
    {
        var byThumb = touch.Stops.All(stop => FingerFor(touch, stop) == Plucker.P);
        var palmY = touch.Shape != null || byThumb ? -NeckHalf - 50 : StringY(touch.Stops[^1].String) - 165;
        var pose = Plucking.Pose(new(x, palmY), touch.Shape != null ? 0.9f : Curled);
        foreach (var stop in touch.Stops)
        {
            var finger = FingerFor(touch, stop);
            var through = touch.Manner == Manner.Buzz
                ? 2 * Spacing
                : touch.Shape == null && touch.Stops.Length == 1 ? Spacing - 16 : 14;
            pose[(int)finger].Y = StringY(stop.String) + (finger == Plucker.P ? 1 : -1) * (after ? through : -14);
        }
        return pose;
    }

    SKPoint KnockPlace(Touch touch) =>
        touch.Has(Marks.ThumbKnock) ? new(Hole + 130, -NeckHalf - 45) : new(Hole + 230, NeckHalf - 85);

    /// <summary>Unless the script says otherwise, the thumb has the thick strings and each finger one of the thin ones.</summary>
    Plucker FingerFor(Touch touch, Stop stop)
    {
        var thin = Strings.IsUkulele ? 2 : 3;
        if (touch.Stops.Length == 2)
            return stop == touch.Stops[0] ? Plucker.P : Plucker.I;
        return touch.Plucker
            ?? (stop.String > thin ? Plucker.P : touch.Shape == null ? Plucker.I : (Plucker)(thin + 1 - stop.String));
    }

    void DrawRightHand(Easel easel, double time)
    {
        var pose = RightMotion.At(time);
        var touch = Shot.TouchAt(time + WindUp) is { } latest && time < latest.End && !latest.Has(Marks.Joined) ? latest : null;
        if (touch != null && touch.Has(Marks.Knock))
        {
            var spot = KnockPlace(touch) + new SKPoint(0, touch.Has(Marks.ThumbKnock) ? 0 : 110);
            easel.Ring(spot.X, spot.Y, 110 - 70 * Shot.Pulse(time), 12, Palette.White.Faded(Shot.Pulse(time)));
        }
        if (Shot.Touches.Exists(each => each.Manner == Manner.Plectrum))
            easel.Picture(Plectrum, pose[1].X - 10, pose[1].Y + 14, 62);

        var sweeps = touch != null && touch.Has(Marks.Down | Marks.Up);
        Plucking.Draw(easel, pose, finger =>
            touch != null && !sweeps && !touch.IsStrum && touch.Stops.Any(stop => (int)FingerFor(touch, stop) == finger)
                ? (Palette.Yellow, "")
                : null);
        if (sweeps && touch!.Manner != Manner.Air)
        {
            easel.Disc(Hole + 250, 0, 56, Palette.White);
            easel.Arrow(Hole + 250, 0, touch.Has(Marks.Up) ? -66 : 66, Palette.Ink);
        }
    }
}
