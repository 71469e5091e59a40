namespace Vesk.Hearing;

/// <summary>
/// How many cents each of the last pitches was off. Each has one vote, so that a single sharp or stiff string cannot move all the
/// others.
/// </summary>
sealed class TuningVotes
{
    const int Most = 9;

    readonly float[] offsets = new float[Most];
    readonly int[] pitches = new int[Most];
    int cast;

    public int Count => Math.Min(cast, Most);

    public float? this[int midi] => pitches.AsSpan(..Count).IndexOf(midi) is >= 0 and var slot ? offsets[slot] : null;

    public void Clear() => cast = 0;

    public void Add(int midi, float cents)
    {
        var slot = pitches.AsSpan(..Count).IndexOf(midi);
        slot = slot >= 0 ? slot : cast++ % Most;
        pitches[slot] = midi;
        offsets[slot] = cents;
    }

    /// <summary>Fills a span of <see cref="Count"/> values, the lowest first.</summary>
    public void CopySorted(Span<float> values)
    {
        offsets.AsSpan(..Count).CopyTo(values);
        values.Sort();
    }
}
