namespace Vesk.Hearing;

/// <summary>A net's answers for the last frames.</summary>
sealed class Curve
{
    public const float Never = -20;

    const int Kept = 128;

    readonly float[] values = [.. Enumerable.Repeat(Never, Kept)];

    public ref float this[long frame] => ref values[frame & (Kept - 1)];

    public void Clear() => Array.Fill(values, Never);

    /// <summary>The frame with the highest answer, both ends included.</summary>
    public long Best(long first, long last)
    {
        var best = first;
        for (var frame = first + 1; frame <= last; frame++)
            if (this[frame] > this[best])
                best = frame;
        return best;
    }
}
