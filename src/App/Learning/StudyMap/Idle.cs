namespace Vesk.App.Learning;

/// <summary>
/// Gives a piece of scenery a small endless motion. Its place decides the phase, so neighbours are out of step.
/// </summary>
public sealed class Idle : Component
{
    public Motion motion;

    Vector2 home;
    Vector2 restingScale;
    double offset;

    public enum Motion { Drift, Soar, Float, Ripple, Sway, Graze, Bounce, Flicker, Wander, Leap, Burst, Roll }

    // Travel is in the parent's units, turn in degrees, swell a share of the size, and each has its own period in seconds.
    (Swing X, Swing Y, Swing Turn, Swing Swell) Swings => motion switch
    {
        Motion.Drift => (new(150, 60), default, default, default),
        Motion.Soar => (new(120, 44), new(34, 7), new(2.5f, 9), default),
        Motion.Float => (new(22, 13), new(7, 3.1f), new(3, 3.9f), default),
        Motion.Ripple => (new(26, 5), new(4, 2.5f), default, new(0.12f, 3.3f)),
        Motion.Sway => (default, default, new(1.8f, 4.3f), default),
        Motion.Graze => (new(26, 17), default, new(2, 2.7f), default),
        Motion.Bounce => (default, new(4, 0.9f), new(1.2f, 1.8f), default),
        Motion.Flicker => (default, default, default, new(0.05f, 0.7f)),
        Motion.Wander => (new(46, 8.3f), new(30, 5.1f), default, new(0.25f, 1.9f)),
        Motion.Leap => (new(40, 6), new(22, 3), new(9, 3), default),
        Motion.Burst => (default, default, new(6, 7), new(0.2f, 2.4f)),
        Motion.Roll => (new(60, 15), new(1.5f, 0.5f), default, default),
        _ => default,
    };

    protected override void OnCreate()
    {
        (home, restingScale) = (Node.AnchoredPosition, Node.Scale);
        offset = home.X * 0.037 + home.Y * 0.071;
    }

    protected override void Update()
    {
        var time = Clock.Time + offset;
        var (x, y, turn, swell) = Swings;
        Node.AnchoredPosition = home + new Vector2(x.At(time), y.At(time));
        Node.Rotation = turn.At(time);
        Node.Scale = restingScale * (1 + swell.At(time));
    }

    readonly record struct Swing(float Reach, float Period)
    {
        public float At(double time) => Reach == 0 ? 0 : Reach * (float)Math.Sin(time * Math.Tau / Period);
    }
}
