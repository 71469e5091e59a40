/*
 * Draws the picture named by the line's first word, with an optional journey to a second place and
 * one optional movement. Draw works out the centre, then the lift and the turn, and turns the
 * canvas before it draws.
 */
using SkiaSharp;

namespace Vesk.Songs;

/// <summary>A picture that stands, travels, or moves with the music.</summary>
public sealed class PictureActor(Entrance entrance) : Actor(entrance, Easel.Around(1150, 526, 160, 160))
{
    enum Move { Still, Idle, Hop, Walk, Sway, Shake, Tap, Shine }

    public override IEnumerable<string> Pictures => [Line.Word(0)];

    protected override void Draw(Easel easel, double time)
    {
        // With "after" 1 and "in" 1.5, Ease gets 0.5 at 1.75 seconds past Start. Walk stops
        // bobbing once this reaches 1.
        var travelled = Motion.Ease((time - Start - Line.Setting("after", 0)) / Line.Setting("in", 1.5));
        var centre = new SKPoint(Place.MidX, Place.MidY);
        if (Numbers("to") is [var x, var y])
            centre = Motion.Between(centre, new(x, y), travelled);

        var move = Option<Move>("move");
        var wave = (float)Math.Sin((time - Start) * Math.PI);
        var lift = move switch
        {
            Move.Idle => 4 * wave,
            Move.Hop => Place.Height * 0.06f * Shot.Pulse(time),
            Move.Walk when travelled < 1 => 18 * Math.Abs((float)Math.Sin((time - Start) * 9)),
            _ => 0,
        };
        // For Tap, FootLift is 0 until 0.45 seconds before the next beat, 1 at 0.225 and 0 again
        // on the beat.
        var turn = move switch
        {
            Move.Sway => 12 * wave,
            Move.Shake => 8 * (float)Math.Sin((time - Start) * 12),
            Move.Tap => -16 * FootLift(time),
            _ => 0,
        };
        // A tap pivots low on the left, so its negative turn raises the right-hand end.
        var pivotX = move == Move.Tap ? centre.X - Place.Height * 0.45f : centre.X;
        easel.Canvas.RotateDegrees(turn, pivotX, centre.Y + Place.Height * 0.45f);
        // The canvas applies the later turn to the picture first, so a tilted picture still sways
        // about the same foot.
        easel.Canvas.RotateDegrees((float)Line.Setting("turn", 0), centre.X, centre.Y);
        easel.Picture(Line.Word(0), centre.X, centre.Y - lift, Place.Height, move == Move.Shine
            ? 0.45 + 0.55 * Shot.Pulse(time)
            : 1);
    }

    /// <summary>The foot rises before each beat and comes down on it.</summary>
    float FootLift(double time) =>
        Shot.Beats.Find(beat => beat.Time > time) is { } next
            ? MathF.Sin(MathF.PI * (float)Math.Min(1, (next.Time - time) / 0.45))
            : 0;
}
