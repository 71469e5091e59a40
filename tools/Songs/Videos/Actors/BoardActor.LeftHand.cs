using SkiaSharp;

namespace Vesk.Songs;

public sealed partial class BoardActor
{
    /// <summary>The share of a fret's width that a finger stays behind the wire: rightly, and in a try that buzzes.</summary>
    const double BehindWire = 0.22;
    const double TooFarBack = 0.85;

    Motion LeftMotion => field ??= PlanLeftHand();

    static Stop[] Held(Touch touch) => Array.FindAll(touch.Shape?.Stops ?? touch.Stops, stop => stop.Finger > 0);

    Motion PlanLeftHand()
    {
        var motion = new Motion(LeftPose(new Touch(0, 1, []) { Position = Shot.Touches[0].Position }));
        foreach (var touch in Shot.Touches)
        {
            if (touch.Has(Marks.Slide))
                motion.Reach(touch.Time + 0.35, LeftPose(touch), travel: 0.35);
            else if (touch.Has(Marks.Joined))
                motion.Reach(touch.Time, LeftPose(touch), travel: 0.15);
            else
                motion.Reach(touch.Time - 0.08, LeftPose(touch));
        }
        return motion;
    }

    SKPoint[] LeftPose(Touch touch)
    {
        var held = Held(touch);
        var back = touch.Manner == Manner.Buzz ? TooFarBack : BehindWire;
        var palm = PalmX(touch, held, back);

        // The thumb keeps off the numbers of the frets.
        var thumb = Enumerable.Range(1, frets + 1).Select(fret => Wire(fret)).MinBy(wire => Math.Abs(wire - palm));
        var pose = FrettingHand.Pose(palm, thumb, StringY(held.Select(stop => stop.String).Append(1).Max()));
        foreach (var finger in held.GroupBy(stop => stop.Finger))
        {
            var stop = finger.MaxBy(stop => stop.String);

            // Fingers that share a fret stand one behind the other.
            var crowding = held.Where(other => other.Fret == stop.Fret && other.Finger > stop.Finger)
                .DistinctBy(other => other.Finger).Count();
            pose[stop.Finger] = new(Wire(stop.Fret - back) - 58 * crowding, StringY(stop.String));
        }

        // The fingers behind a bending one push with it.
        for (var helper = 1; touch.Has(Marks.Bend) && helper < held[0].Finger; helper++)
            pose[helper] = pose[held[0].Finger] - new SKPoint(62 * (held[0].Finger - helper), 0);
        return pose;
    }

    static float PalmX(Touch touch, Stop[] held, double back)
    {
        if (held.Length == 0)
            return Wire(touch.Position + 1.2);
        var barre = held.GroupBy(stop => stop.Finger).FirstOrDefault(stops => stops.Count() > 1);
        return barre != null
            ? FrettingHand.PalmBelow(barre.Key, Wire(barre.First().Fret - back))
            : held.Average(stop => FrettingHand.PalmBehind(stop.Finger, Wire(stop.Fret - back)));
    }

    void DrawLeftHand(Easel easel, double time)
    {
        var touch = Shot.TouchAt(time + 0.1);
        var held = touch == null ? [] : Held(touch);
        var pose = LeftMotion.At(time).ToArray();
        if (touch != null && held is [var stop] && time < touch.End)
        {
            if (touch.Has(Marks.Slide))
            {
                easel.Line(new(Wire(stop.Fret + touch.SlideFrom - BehindWire), StringY(stop.String)), pose[stop.Finger], 44,
                    Palette.White.Faded(0.7 - 0.5 * (time - touch.Time) / touch.Length));
            }
            if (touch.Has(Marks.Bend))
                DrawBendGoal(easel, stop);
            for (var finger = touch.Has(Marks.Bend) ? 1 : stop.Finger; finger <= stop.Finger; finger++)
                pose[finger].Y -= BentPerSemitone * (float)touch.BendAt(time);
        }
        FrettingHand.Draw(easel, pose, finger => held.Any(stop => stop.Finger == finger)
            ? (Palette.Finger(finger), $"{finger}")
            : null);
        foreach (var barred in held.Where(stop => held.Any(other => other.Finger == stop.Finger && other.String > stop.String
            && other.Fret == stop.Fret)))
        {
            easel.Disc(pose[barred.Finger].X, StringY(barred.String), 18, Palette.Finger(barred.Finger));
        }
    }

    void DrawBendGoal(Easel easel, Stop stop)
    {
        var y = StringY(stop.String) - 2 * BentPerSemitone;
        for (var x = Wire(stop.Fret - 2); x < Wire(stop.Fret + 2); x += 44)
            easel.Line(new(x, y), new(x + 20, y), 10, Palette.Finger(1));
    }
}
