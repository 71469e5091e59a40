using SkiaSharp;

namespace Vesk.Songs;

/// <summary>A hand held up to the viewer; each finger lights up when its note sounds.</summary>
public sealed class HandActor(Entrance entrance) : Actor(entrance, Easel.Around(640, 320, 500, 500))
{
    const float NaturalHeight = 620;

    enum Side { Left, Right }

    /// <summary>Pianists look at the backs of their hands, guitarists into the palm that lies behind the neck.</summary>
    bool ShowsPalm => Shot.Film.Strings != null;

    protected override void Draw(Easel easel, double time)
    {
        var hasThumbLeft = Line.Choice<Side>(Line.Word(0)) == Side.Right != ShowsPalm;
        var hand = new Hand(hasThumbLeft ? 1 : -1, -1, Place.Height / NaturalHeight) { Arm = new(0.1f, -1), ShowsPalm = ShowsPalm };
        var pose = hand.Pose(new SKPoint(Place.MidX, Place.MidY + 80 * hand.Size), 1);
        var played = Shot.Touches.FindAll(touch => touch.Time <= time && touch.Stops is [{ Finger: > 0 }, ..]);
        if (played is [.., var last] && time < last.End)
            hand.Light(easel, pose, FingerOf(last), Palette.Finger(last.Stops[0].Finger).Faded((time - last.Time) / 0.1));
        hand.Draw(easel, pose, finger => played.Exists(touch => FingerOf(touch) == finger)
            ? (Palette.Finger(finger + Offset), $"{finger + Offset}")
            : null);
    }

    /// <summary>Pianists call the thumb 1, guitarists the index finger.</summary>
    int Offset => Shot.Film.Strings == null ? 1 : 0;

    int FingerOf(Touch touch) => touch.Stops[0].Finger - Offset;
}
