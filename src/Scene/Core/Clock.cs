namespace Vesk.Scene;

/// <summary>The one source of time. The host advances it through <see cref="Stage.Step"/>.</summary>
/// <param name="calendar">Gives the date. Without one, the date runs on with the steps.</param>
public sealed class Clock(TimeProvider? calendar = null)
{
    public const float FixedStep = 0.02f;
    public const float LongestFrame = 0.1f;

    /// <summary>What moves endlessly and slowly looks no smoother at more steps a second.</summary>
    public const int SlowStepsPerSecond = 30;

    readonly DateTimeOffset start = DateTimeOffset.Now;

    /// <summary>Seconds that the frames so far have counted for.</summary>
    public double Time { get; private set; }

    /// <summary>The number of the step in which endless motions are; all take it in the same frame.</summary>
    public long SlowStep => (long)(Time * SlowStepsPerSecond);

    /// <summary>Seconds that really passed, late frames in full.</summary>
    public double RealTime { get; private set; }

    public float DeltaTime { get; private set; }

    /// <summary>Seconds by which <see cref="RealTime"/> has moved on in this frame.</summary>
    public float RealDeltaTime { get; private set; }

    public long Frame { get; private set; }

    public DateTimeOffset Now => calendar?.GetLocalNow() ?? start.AddSeconds(RealTime);

    /// <summary>How much of the rest goes in this frame, where this share of it goes in each sixtieth of a second.</summary>
    public float Share(float ofSixtieth) => 1 - MathF.Pow(1 - ofSixtieth, 60 * DeltaTime);

    internal void Advance(double seconds)
    {
        var counted = Math.Min(seconds, LongestFrame);
        DeltaTime = (float)counted;
        RealDeltaTime = (float)seconds;
        Time += counted;
        RealTime += seconds;
        Frame++;
    }
}
