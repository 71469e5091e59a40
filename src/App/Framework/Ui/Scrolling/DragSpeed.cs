namespace Vesk.App.Framework;

/// <summary>
/// How far a hand moves something in a sixtieth of a second. It is the mean of the last moments: a late frame holds more of the
/// stroke than others, and the release cuts the last one short.
/// </summary>
public struct DragSpeed(Clock clock)
{
    const double Memory = 0.05;
    const double Step = 1 / 60.0;

    double lastMove = clock.RealTime - clock.RealDeltaTime;
    double way;
    double seconds;
    float before;
    float now;

    public readonly float Value => before * now > 0 ? MathF.MaxMagnitude(before, now) : now;

    public void Add(float move)
    {
        // A hand that was still begins anew.
        if (clock.RealTime - clock.RealDeltaTime - lastMove > Tool_ScrollView.HoldSeconds)
            this = new(clock);
        var passed = clock.RealTime - lastMove;
        var kept = Math.Exp(-passed / Memory);
        (way, seconds, lastMove) = (way * kept + move, seconds * kept + passed, clock.RealTime);
        (before, now) = (now, (float)(way / seconds * Step));
    }
}
