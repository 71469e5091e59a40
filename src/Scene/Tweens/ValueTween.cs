using System.Numerics;

namespace Vesk.Scene;

/// <summary>Which of the up to four numbers of a property a tween moves.</summary>
[Flags]
public enum Axes { X = 1, Y = 2, Z = 4, W = 8, XY = X | Y, All = X | Y | Z | W }

/// <summary>Moves one property to a value, from the value that it has when the tween begins.</summary>
public sealed class ValueTween : Tween
{
    readonly Func<Vector4> read;
    readonly Action<Vector4> write;
    readonly Axes axes;
    Vector4 to;
    Vector4? from;
    Axes held;
    bool isRelative, snaps, turnsShortest;
    Func<float, Vector4>? detour;

    internal ValueTween(Node owner, (object, string)? property, Axes axes, Func<Vector4> read, Action<Vector4> write,
        Vector4 to, double duration) : base(owner)
    {
        Property = property;
        this.axes = axes;
        this.read = read;
        this.write = write;
        this.to = to;
        Duration = Math.Max(duration, 0);
    }

    public override double Duration { get; }

    /// <summary>What is moved; of two tweens on the same axis of it, the one that began last has it.</summary>
    internal (object Target, string Name)? Property { get; }

    /// <summary>The value is a distance from the start.</summary>
    public ValueTween Relative()
    {
        isRelative = true;
        return this;
    }

    /// <summary>Only whole numbers are written.</summary>
    public ValueTween Snap()
    {
        snaps = true;
        return this;
    }

    /// <summary>For angles: goes the shorter way round.</summary>
    public ValueTween Shortest()
    {
        turnsShortest = true;
        return this;
    }

    /// <summary>Adds an offset that depends on the share of the time gone by.</summary>
    internal ValueTween Detour(Func<float, Vector4> offset)
    {
        detour = offset;
        return this;
    }

    internal void Yield(ValueTween successor) => held &= ~successor.axes;

    private protected override void Begin()
    {
        held = axes;
        Owner.Stage.Tweens.TakeOver(this);
        if (from != null)
            return;
        var start = read();
        from = start;
        if (isRelative)
            to += start;
        if (turnsShortest)
            to.X = start.X + MathF.IEEERemainder(to.X - start.X, 360);
    }

    private protected override void Show(double time)
    {
        if (held == 0)
            return;
        var share = Duration > 0 ? (float)(time / Duration) : 1;
        Write(Vector4.Lerp(from!.Value, to, Curve.At(share)) + (detour?.Invoke(share) ?? Vector4.Zero));
    }

    private protected override void ShowStart()
    {
        // Inside a sequence that starts over, each tween puts back its own start, also one that had been relieved.
        if (Sequence != null)
            held = axes;
        Write(from!.Value);
    }

    void Write(Vector4 moved)
    {
        var value = held == Axes.All ? moved : read();
        for (var axis = 0; axis < 4; axis++)
        {
            if (((int)held >> axis & 1) != 0)
                value[axis] = snaps ? MathF.Round(moved[axis]) : moved[axis];
        }
        write(value);
    }
}
