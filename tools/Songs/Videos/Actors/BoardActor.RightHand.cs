using SkiaSharp;

namespace Vesk.Songs;

public sealed partial class BoardActor
{
    const string Plectrum = "coin";
    const double WindUp = 0.07;
    const float Curled = 0.62f;
    const float ArmTurn = 14;

    static readonly Hand Plucking = new(Side: 1, Reach: 1);

    public override IEnumerable<string> Pictures => [Plectrum];

    Motion RightMotion => field ??= PlanRightHand();

    Motion PlanRightHand()
    {
        var motion = new Motion(Shot.Touches is [var first, ..]
            ? RightPose(first, after: false)
            : Plucking.Pose(new(Hole + 80, -NeckHalf - 120), Curled));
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
        var x = Hole + 80;
        if (touch.Has(Marks.Knock))
        {
            return Plucking.Pose(KnockPlace(touch) - new SKPoint(touch.Has(Marks.ThumbKnock) ? -186 : 0, after ? 110 : 190), after
                ? 1
                : Curled);
        }
        if (touch.Has(Marks.PalmMute))
            return MutePose(touch, after);
        if (touch.Has(Marks.Chop))
            return Plucking.Pose(new(x, after ? -60 : -NeckHalf - 110), after ? 1 : Curled);
        if (!touch.Has(Marks.Down | Marks.Up | Marks.Roll))
            return PluckPose(touch, x, after);

        var isLow = after != touch.Has(Marks.Up);
        var y = isLow ? StringY(touch.Stops[^1].String) + 34 : StringY(touch.Stops[0].String) - 34;
        if (!touch.Has(Marks.Roll))
            return StrumPose(y, isStiff: touch.Manner == Manner.Harsh);
        var pose = Plucking.Pose(new(x, y - 210), Curled);
        pose[0] = new(x - 170, y);
        return pose;
    }

    /// <summary>The wrist stays and turns the hand, until its fingertips are at the height; a stiff one takes the arm along.</summary>
    SKPoint[] StrumPose(float y, bool isStiff)
    {
        const float Straight = 0.4f;
        var palm = new SKPoint(Hole + 240, 26);
        var pose = Plucking.Pose(palm, Curled);
        pose[0] = palm + new SKPoint(-142, 186);
        pose[1] = palm + new SKPoint(-100, 236);

        var wrist = Plucking.WristOf(palm);
        var reach = pose[1] - wrist;
        var slope = isStiff ? Straight : MathF.Asin((y - wrist.Y) / reach.Length);
        for (var point = 0; isStiff && point <= Hand.Palm; point++)
            pose[point].Y += y - wrist.Y - reach.Length * MathF.Sin(Straight);
        pose[Hand.Turn] = new((MathF.Atan2(reach.Y, -reach.X) - slope) * 180 / MathF.PI, ArmTurn);
        return pose;
    }

    /// <summary>The palm lies on the strings beside the bridge, and the thumb plays.</summary>
    SKPoint[] MutePose(Touch touch, bool after)
    {
        var first = StringY(touch.Stops[0].String);
        var last = StringY(touch.Stops[^1].String);
        var pose = Plucking.Pose(new(Bridge - 90, first + 40), Curled);
        pose[0] = new(Bridge - 290, after ? last + 24 : first - 24);
        return pose;
    }

    SKPoint[] PluckPose(Touch touch, float x, bool after)
    {
        var byThumb = touch.Stops.All(stop => FingerFor(touch, stop) == Plucker.P);
        var palmY = IsSpread(touch) || byThumb ? -175 : StringY(touch.Stops[^1].String) - 225;
        var pose = Plucking.Pose(new(x, palmY), IsSpread(touch) ? 0.9f : Curled);
        foreach (var stop in touch.Stops)
        {
            var finger = FingerFor(touch, stop);
            var through = touch.Manner == Manner.Buzz
                ? 2 * Spacing
                : touch.Shape == null && touch.Stops.Length == 1 ? Spacing - 26 : 24;
            pose[(int)finger].Y = StringY(stop.String) + (finger == Plucker.P ? 1 : -1) * (after ? through : -24);
        }
        return pose;
    }

    SKPoint KnockPlace(Touch touch) =>
        touch.Has(Marks.ThumbKnock) ? new(Hole + 200, -NeckHalf - 60) : new(Hole + 300, NeckHalf - 130);

    /// <summary>Unless the script says otherwise, the thumb has the thick strings and each finger one of the thin ones.</summary>
    Plucker FingerFor(Touch touch, Stop stop)
    {
        if (touch.Has(Marks.PalmMute))
            return Plucker.P;
        var thin = Strings.IsUkulele ? 2 : 3;
        if (touch.Stops.Length == 2)
            return stop == touch.Stops[0] ? Plucker.P : Plucker.I;
        return touch.Plucker
            ?? (stop.String > thin ? Plucker.P : IsSpread(touch) ? (Plucker)(thin + 1 - stop.String) : Plucker.I);
    }

    /// <summary>Whether each finger lies on a string of its own, as for a chord.</summary>
    static bool IsSpread(Touch touch) => touch.Shape != null || touch.Stops.Length > 2;

    void DrawRightHand(Easel easel, double time)
    {
        var pose = RightMotion.At(time);
        var touch = Shot.TouchAt(time + WindUp) is { } latest && time < latest.End && !latest.Has(Marks.Joined) ? latest : null;
        if (touch != null && touch.Has(Marks.Knock))
        {
            var spot = KnockPlace(touch) + new SKPoint(0, touch.Has(Marks.ThumbKnock) ? 0 : 200);
            easel.Ring(spot.X, spot.Y, 170 - 110 * Shot.Pulse(time), 18, Palette.White.Faded(Shot.Pulse(time)));
        }
        if (Shot.Touches.Exists(each => each.Manner == Manner.Plectrum))
        {
            using var turned = Plucking.Turned(easel, pose);
            easel.Picture(Plectrum, pose[1].X - 14, pose[1].Y + 20, 90);
        }

        var sweeps = touch != null && touch.Has(Marks.Down | Marks.Up);
        Plucking.Draw(easel, pose, finger =>
            touch != null && !sweeps && !touch.IsStrum && touch.Stops.Any(stop => (int)FingerFor(touch, stop) == finger)
                ? (Palette.Yellow, "")
                : null);
        if (Shot.TouchAt(time) is { } stroke && time < stroke.End && stroke.Has(Marks.Down | Marks.Up) && stroke.Manner != Manner.Air)
        {
            easel.Disc(Hole + 424, 200, 74, Palette.White);
            easel.Arrow(Hole + 424, 200, stroke.Has(Marks.Up) ? -88 : 88, Palette.Ink);
        }
    }
}
