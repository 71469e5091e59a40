namespace Vesk.Scene;

/// <summary>
/// What a routine yields to wait. It may also yield null (the next frame), an iterator (run to its end in place),
/// or any <see cref="IWaitable"/>: a routine, a tween, a job, a request.
/// </summary>
public sealed class Wait
{
    Wait(double duration, int frameCount)
    {
        Duration = duration;
        FrameCount = frameCount;
    }

    /// <summary>Until this frame is drawn.</summary>
    public static Wait EndOfFrame { get; } = new(0, 0);

    internal double Duration { get; }

    internal int FrameCount { get; }

    /// <summary>That long, and at least until the next frame.</summary>
    public static Wait Seconds(double seconds) => new(seconds, 1);

    public static Wait Frames(int count) => new(0, count);

    public static IWaitable Until(Func<bool> condition) => new Condition(condition);

    public static IWaitable While(Func<bool> condition) => new Condition(() => !condition());

    sealed class Condition(Func<bool> holds) : IWaitable
    {
        public bool IsDone => holds();
    }
}
