using SkiaSharp;

namespace Vesk.Songs;

public sealed partial class BoardActor
{
    /// <summary>The share of a fret's width that a finger stays behind the wire: rightly, and in a try that buzzes.</summary>
    const double BehindWire = 0.22;
    const double TooFarBack = 0.85;

    const double LetGoSeconds = 0.15;
    const float FingerGap = 66;

    Motion LeftMotion => field ??= PlanLeftHand();

    static Stop[] Held(Touch touch) => Array.FindAll(touch.Shape?.Stops ?? touch.Stops, stop => stop.Finger > 0);

    Motion PlanLeftHand()
    {
        var first = Shot.Touches.Find(touch => Held(touch).Length > 0)!;
        var position = PositionOf(Held(first));
        var motion = new Motion(LeftPose(first, position, []));
        var down = Array.Empty<Stop>();
        var time = double.NegativeInfinity;
        foreach (var touch in Shot.Touches)
        {
            var held = Held(touch);
            var last = position;

            // The little finger reaches one fret further without the hand.
            if (held.Length > 0 && !(held is [{ Finger: 4 }] && PositionOf(held) == last + 1))
                position = PositionOf(held);

            // Lower fingers on the same string stay down, so that the way back needs no new hold, unless they are needed elsewhere.
            down = [.. held, .. down.Where(stop => touch.Shape == null && position == last
                && held.Any(other => other.String == stop.String && other.Finger > stop.Finger)
                && held.All(other => other.Finger != stop.Finger))];

            // A finger stays down for most of a quick note, too.
            var gap = touch.Time - time;
            var pose = LeftPose(touch, position, down);
            if (touch.Has(Marks.Slide))
                motion.Reach(touch.Time + touch.SlideTime, pose, travel: touch.SlideTime);
            else if (touch.Has(Marks.Joined))
                motion.Reach(touch.Time, pose, travel: 0.15);
            else
                motion.Reach(touch.Time - Math.Min(0.08, gap / 6), pose, travel: Math.Min(0.3, gap / 4));
            if (touch.Manner == Manner.Dies)
                motion.Reach(touch.Time + touch.SlideTime + LetGoSeconds, LeftPose(touch, position, down = []), travel: LetGoSeconds);
            time = touch.Time;
        }
        return motion;
    }

    /// <summary>The fret of the index finger when each finger has a fret of its own.</summary>
    static double PositionOf(Stop[] held) => held.Average(stop => stop.Fret - stop.Finger + 1);

    SKPoint[] LeftPose(Touch touch, double position, Stop[] down)
    {
        var held = Held(touch);
        var barre = held.GroupBy(stop => (stop.Finger, stop.Fret)).FirstOrDefault(stops => stops.Count() > 1);
        var palm = barre != null ? FrettingHand.PalmBelow(barre.Key.Finger, Wire(barre.Key.Fret - BehindWire))
            : touch.Shape != null && held.Length > 0 ? held.Average(stop => FrettingHand.PalmBelow(stop.Finger, TipX(touch, stop, held)))
            : Wire(position + 1.5 - BehindWire);

        // The thumb keeps off the numbers of the frets.
        var thumb = Enumerable.Range(1, frets + 1).Select(fret => Wire(fret)).MinBy(wire => Math.Abs(wire - palm));

        // Beside an open string the fingertips wait off the neck, or they would damp it.
        var pose = FrettingHand.Pose(palm, thumb, down.Length > 0 ? StringY(down.Max(stop => stop.String)) : NeckHalf);

        // A chord gathers the fingers; in a melody each waits over its own fret.
        for (var finger = 1; touch.Shape == null && barre == null && finger < Hand.Fingers; finger++)
            pose[finger].X = Wire(position - 1 + finger - BehindWire);
        foreach (var finger in down.GroupBy(stop => stop.Finger))
        {
            var stop = finger.MaxBy(stop => stop.String);
            pose[stop.Finger] = new(TipX(touch, stop, down), StringY(stop.String));
        }

        // The others keep beside those that press.
        for (var finger = 2; finger < Hand.Fingers; finger++)
        {
            if (!down.Any(stop => stop.Finger == finger))
                pose[finger].X = Math.Max(pose[finger].X, pose[finger - 1].X + FingerGap);
        }
        for (var finger = Hand.Fingers - 2; finger > 0; finger--)
        {
            if (!down.Any(stop => stop.Finger == finger))
                pose[finger].X = Math.Min(pose[finger].X, pose[finger + 1].X - FingerGap);
        }

        // The fingers behind a bending one push with it.
        for (var helper = 1; touch.Has(Marks.Bend) && helper < down.FirstOrDefault().Finger; helper++)
            pose[helper].Y = pose[down[0].Finger].Y;
        return pose;
    }

    /// <summary>Fingers that share a fret stand one behind the other; what several chords hold stays there.</summary>
    float TipX(Touch touch, Stop stop, Stop[] down)
    {
        var chords = Shot.Touches.Where(other => other.Shape != null).Select(Held).Where(held => held.Contains(stop));
        var crowding = touch.Shape == null ? Crowding(stop, down) : chords.Max(held => Crowding(stop, held));
        return Wire(stop.Fret - (touch.Manner == Manner.Buzz ? TooFarBack : BehindWire)) - 58 * crowding;
    }

    static int Crowding(Stop stop, Stop[] down) =>
        down.Where(other => other.Fret == stop.Fret && other.Finger > stop.Finger).DistinctBy(other => other.Finger).Count();

    void DrawLeftHand(Easel easel, double time)
    {
        var touch = Shot.TouchAt(time + 0.1);
        var pose = LeftMotion.At(time).ToArray();
        var held = touch == null ? [] : Array.FindAll(Held(touch), stop => Presses(touch, stop.Finger, pose[stop.Finger]));
        if (touch != null && held is [var stop] && time < touch.End)
        {
            if (touch.Has(Marks.Slide))
            {
                easel.Line(new(Wire(stop.Fret + touch.SlideFrom - BehindWire), StringY(stop.String)), pose[stop.Finger], 44,
                    Palette.White.Faded(0.7 - 0.5 * (time - touch.Time) / touch.Length));
            }
            if (touch.Has(Marks.Bend))
                DrawBendGoal(easel, stop);

            // The string runs straight from the nut to the finger that sounds, so the others push it less far.
            for (var finger = touch.Has(Marks.Bend) ? 1 : stop.Finger; finger <= stop.Finger; finger++)
                pose[finger].Y -= BentPerSemitone * (float)touch.BendAt(time) * pose[finger].X / pose[stop.Finger].X;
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

    /// <summary>Whether a fingertip has arrived: on its way it bears no number.</summary>
    bool Presses(Touch touch, int finger, SKPoint tip)
    {
        var stop = Held(touch).Where(stop => stop.Finger == finger).MaxBy(stop => stop.String)!;
        return Math.Abs(tip.Y - StringY(stop.String)) < 20
            && (touch.Has(Marks.Slide) || Wire(stop.Fret - 1) < tip.X && tip.X < Wire(stop.Fret));
    }

    void DrawBendGoal(Easel easel, Stop stop)
    {
        var y = StringY(stop.String) - 2 * BentPerSemitone;
        for (var x = Wire(stop.Fret - 2); x < Wire(stop.Fret + 2); x += 44)
            easel.Line(new(x, y), new(x + 20, y), 10, Palette.Finger(1));
    }
}
