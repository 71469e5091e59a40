namespace Vesk.App.Framework;

/// <summary>
/// Gives its object a small endless motion, which rests while another panel lies on top. The thing to tap next bobs; people
/// breathe, from their feet; the other motions are for scenery, whose place decides the phase, so that neighbours are out of
/// step.
/// </summary>
public class Idle : Pose
{
    public Motion motion;

    /// <summary>How far it is ahead, as a share of its period: 0.5 for the second of two people.</summary>
    public float phase;

    Panel? panel;
    double offset;
    long step = -1;

    public enum Motion
    {
        Drift, Soar, Float, Ripple, Sway, Graze, Bounce, Flicker, Wander, Leap, Burst, Roll, Snow, Spark,
        Bob, Breathe, Pulse, Flame, Tick, Hang,
    }

    // Travel is in the parent's units, turn in degrees, swell a share of the size, and each has its own period in seconds.
    (Swing X, Swing Y, Swing Turn, Swing Swell) Swings => motion switch
    {
        Motion.Drift => (new(110, 60), default, default, default),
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
        Motion.Snow => (new(14, 7), default, default, default),
        Motion.Bob => (default, new(6, 2.4f), default, default),
        Motion.Breathe => (default, default, default, new(0.006f, 2.8f)),
        Motion.Pulse => (default, default, default, new(0.03f, 2.4f)),
        Motion.Flame => (default, default, default, new(0.03f, 1.2f)),
        Motion.Tick => (default, default, new(14, 2), default),
        Motion.Hang => (default, default, new(3, 1.2f), default),
        _ => default,
    };

    // Flakes and sparks go one way, and are seen only while they do.
    (float Height, float Seconds) Flight => motion switch
    {
        Motion.Snow => (-120, 10),
        Motion.Spark => (40, 2.4f),
        _ => default,
    };

    bool IsScenery => motion < Motion.Bob;

    /// <summary>Breath and flame lift the head and leave the width.</summary>
    bool StandsOnFeet => motion is Motion.Breathe or Motion.Flame;

    protected override void OnCreate()
    {
        panel = Node.GetAbove<Panel>();
        var (_, y, turn, swell) = Swings;
        offset = IsScenery ? Node.X * 0.037 + Node.Y * 0.071 : phase * Math.Max(y.Period, Math.Max(turn.Period, swell.Period));
        Foot = StandsOnFeet ? new(0.5f, 0) : Node.Pivot;
    }

    protected override void Update()
    {
        // Breath and snow move so little that every other step will do.
        var now = motion is Motion.Breathe or Motion.Snow ? Clock.SlowStep / 2 * 2 : Clock.SlowStep;
        if (now == step || panel is { isFrozen: true })
            return;
        step = now;
        var time = (double)now / Clock.SlowStepsPerSecond + offset;
        var (x, y, turn, swell) = Swings;
        Shift = new(x.At(time), y.At(time));
        Tilt = turn.At(time);
        // Scenery swells about its size, all else from it.
        var size = 1 + swell.At(time) + (IsScenery ? 0 : swell.Reach);
        Stretch = new(StandsOnFeet ? 1 : size, size);
        if (Flight is (not 0, _))
            Fly(time);
    }

    void Fly(double time)
    {
        var (height, seconds) = Flight;
        var share = (float)(time / seconds % 1);
        Shift += new Vector2(0, height * (share - 0.5f));
        Opacity = MathF.Sin(share * MathF.PI);
    }

    readonly record struct Swing(float Reach, float Period)
    {
        public float At(double time) => Reach == 0 ? 0 : Reach * (float)Math.Sin(time * Math.Tau / Period);
    }
}
