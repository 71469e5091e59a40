namespace Vesk.App.Framework;

/// <summary>
/// How far a hand moves something in a sixtieth of a second. It is the mean of the last moments: a late frame holds more of the
/// stroke than others, and the release cuts the last one short.
/// </summary>
public struct DragSpeed(Clock clock)
{
    const double Memory = 0.05;
    const double Step = 1 / 60.0;

    /// <summary>Seconds without a move after which a hand holds what it moved, and leaves no fling behind.</summary>
    const double HoldSeconds = 0.15;

    double lastMove = clock.RealTime - clock.RealDeltaTime;
    double way;
    double seconds;
    float before;
    float now;

    public readonly float Value => IsStill ? 0 : before * now > 0 ? MathF.MaxMagnitude(before, now) : now;

    readonly bool IsStill => clock.RealTime - clock.RealDeltaTime - lastMove > HoldSeconds;

    public void Add(float move)
    {
        // A hand that was still begins anew.
        if (IsStill)
            this = new(clock);
        var passed = clock.RealTime - lastMove;
        var kept = Math.Exp(-passed / Memory);
        way = way * kept + move;
        seconds = seconds * kept + passed;
        lastMove = clock.RealTime;
        before = now;
        now = (float)(way / seconds * Step);
    }
}
