namespace Vesk.Hearing;

/// <summary>The last second of the microphone with the engine's own sound taken out, and how much of that may be left.</summary>
/// <remarks>Time is counted in samples at <see cref="Rate"/>, or in frames of <see cref="Hop"/> samples.</remarks>
sealed class Listener
{
    public const int Rate = Sound.DeviceRate / 2;
    public const int Hop = 128;
    public const double FrameSeconds = (double)Hop / Rate;

    /// <summary>The reference runs this many samples ahead, because an echo that seems to come first cannot be removed.</summary>
    public const int ReferenceLead = 240;

    public const float LeakBinsPerHertz = (float)EchoCanceller.Window / Rate;

    /// <summary>The share of the removed power that stays: speakers distort, and rooms ring longer than the filter.</summary>
    public const float RemainingShare = 0.01f;

    const int History = 1 << 15;
    const int Block = EchoCanceller.Block;
    const float LeakDecay = 0.88f;

    readonly EchoCanceller canceller = new();
    readonly SampleRing microphone = new(EchoCanceller.Window);
    readonly float[] prediction = new float[Block];
    readonly float[][] leaks = [.. Enumerable.Range(0, History / Block).Select(_ => new float[EchoCanceller.Bins])];
    long lastEcho = long.MinValue / 2;

    /// <summary>What was played. The caller keeps it filled up to <see cref="ReferenceNeeded"/>.</summary>
    public SampleRing Reference { get; } = new(History);

    public SampleRing Clean { get; } = new(History);

    public SampleRing Removed { get; } = new(History);

    public long Count => Clean.Count;

    public long ReferenceNeeded => Count / Block * Block + EchoCanceller.Window;

    public void ForgetRoom() => canceller.Reset();

    public void Hear(ReadOnlySpan<float> hop)
    {
        var inBlock = (int)(Count % Block);
        if (inBlock == 0)
            canceller.Predict(Reference.Slice(Count, EchoCanceller.Window), prediction);
        microphone.Add(hop);
        for (var i = 0; i < Hop; i++)
        {
            Removed.Add(prediction[inBlock + i]);
            Clean.Add(hop[i] - prediction[inBlock + i]);
        }
        if (canceller.IsActive)
            lastEcho = Count;
        if (Count % Block == 0)
        {
            canceller.Learn(microphone.Last(EchoCanceller.Window));
            HoldLeak(LeakBefore(Count - Block), LeakBefore(Count));
        }
    }

    public bool HasEchoSince(long sample) => lastEcho > sample;

    /// <summary>The power spectrum of the echo that the canceller may have missed in the moments before a sample.</summary>
    public float[] LeakBefore(long sample) => leaks[Math.Max(0, sample) / Block % leaks.Length];

    /// <summary>The mean power of the echo that may be left in a stretch of <see cref="Clean"/>, above some frequency.</summary>
    public float LeakPower(long start, int length, float aboveHertz = 0)
    {
        if (!HasEchoSince(start))
            return 0;
        var sum = 0f;
        foreach (var power in LeakBefore(start + length).AsSpan((int)(aboveHertz * LeakBinsPerHertz)))
            sum += power;

        // A sine of power 1/2 spreads over bins that add up to 1.5.
        return sum / 3;
    }

    void HoldLeak(float[] before, float[] now)
    {
        for (var bin = 0; bin < now.Length; bin++)
            now[bin] = canceller.IsActive ? Math.Max(canceller.Missed[bin] + 1e-20f, before[bin] * LeakDecay) : 0;
    }
}
