using SkiaSharp;

namespace Vesk.Songs;

/// <summary>A hand held up to the viewer; each finger stretches when its note sounds.</summary>
public sealed class HandActor(Entrance entrance) : Actor(entrance, Easel.Around(640, 320, 500, 500))
{
    const float NaturalHeight = 620;

    enum Side { Left, Right }

    protected override void Draw(Easel easel, double time)
    {
        var side = Line.Choice<Side>(Line.Word(0));
        var hand = new Hand(side == Side.Right ? 1 : -1, -1, Place.Height / NaturalHeight) { Arm = new(0.1f, -1) };
        var palm = new SKPoint(Place.MidX, Place.MidY + 80 * hand.Size);
        var (pose, stretched) = (hand.Pose(palm, 0.85f), hand.Pose(palm, 1.15f));
        var played = Shot.Touches.FindAll(touch => touch.Time <= time && touch.Stops is [{ Finger: > 0 }, ..]);
        if (played is [.., var last])
        {
            pose[FingerOf(last)] = Motion.Between(pose[FingerOf(last)], stretched[FingerOf(last)],
                1 - Motion.Ease((time - last.End) / 0.2 + 1));
        }
        hand.Draw(easel, pose, finger => played.Exists(touch => FingerOf(touch) == finger)
            ? (Palette.Finger(finger + Offset), $"{finger + Offset}")
            : null);
    }

    /// <summary>Pianists call the thumb 1, guitarists the index finger.</summary>
    int Offset => Shot.Film.Strings == null ? 1 : 0;

    int FingerOf(Touch touch) => touch.Stops[0].Finger - Offset;
}
