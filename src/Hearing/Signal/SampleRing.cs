namespace Vesk.Hearing;

/// <summary>The recent past of a signal, addressed by the number of the sample since its beginning.</summary>
/// <param name="capacity">A power of two.</param>
sealed class SampleRing(int capacity)
{
    // Everything is stored twice, so that any stretch can be read in one piece.
    readonly float[] samples = new float[2 * capacity];

    public long Count { get; private set; }

    public float this[long index] => samples[index & (capacity - 1)];

    public void Add(float sample)
    {
        var at = Count++ & (capacity - 1);
        samples[at] = samples[at + capacity] = sample;
    }

    public void Add(ReadOnlySpan<float> more)
    {
        while (!more.IsEmpty)
        {
            var at = (int)(Count & (capacity - 1));
            var piece = more[..Math.Min(more.Length, capacity - at)];
            piece.CopyTo(samples.AsSpan(at));
            piece.CopyTo(samples.AsSpan(at + capacity));
            Count += piece.Length;
            more = more[piece.Length..];
        }
    }

    public ReadOnlySpan<float> Slice(long start, int length) => samples.AsSpan((int)(start & (capacity - 1)), length);

    public ReadOnlySpan<float> Last(int length) => Slice(Count - length, length);
}
