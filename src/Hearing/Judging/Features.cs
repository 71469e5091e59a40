namespace Vesk.Hearing;

/// <summary>
/// What the nets are told about "this note begins at this frame". The quick description needs 49 ms of sound after the frame;
/// the careful one begins with the quick one and needs 124 ms. Any change here calls for `Hear train`.
/// </summary>
sealed class Features(Listener listener)
{
    const int FirstLag = -5;
    const int Lags = 13;
    const int LaterFrames = 8;

    readonly Spectrogram moments = new(listener.Clean, length: 512, size: 512, lead: 256, bins: 224);

    public static int QuickCount => Contrast.FeatureCount + 3 * Lags + Target.Partials + 3;

    public static int CarefulCount => QuickCount + Contrast.FeatureCount + Target.PlaceCount;

    public Contrast Brief { get; } = new(listener, length: 1280, size: 2048);

    public Contrast Long { get; } = new(listener, length: 2048, size: 4096);

    /// <summary>The factor by which the instrument is out of tune.</summary>
    public float Tuning { get; set; } = 1;

    public bool CanDescribeQuickly(long frame) => Brief.Heard.End(frame) <= listener.Count;

    public bool CanDescribeCarefully(long frame) => Long.Heard.End(frame + LaterFrames) <= listener.Count;

    /// <summary>Gives the quick or the careful description, according to the length of <paramref name="values"/>.</summary>
    public void Describe(long frame, Target target, Span<float> values)
    {
        var features = new FeatureWriter(values);
        Brief.Describe(frame, target, Tuning, ref features);
        DescribeEnvelope(frame, target.Places.AsSpan(0, 3), ref features);
        DescribeEnvelope(frame, target.Places.AsSpan(3, 7), ref features);
        DescribeEnvelope(frame, [], ref features);
        for (var partial = 0; partial < Target.Partials; partial++)
            features.Add(target.Shared[partial] ? 1 : 0);
        features.Add((target.Midi - 62) / 15f);
        features.Add(target.ChordSize > 1 ? 1 : 0);
        features.Add(Math.Min(target.ChordSize, 6) / 3f - 1);
        if (values.Length == QuickCount)
            return;
        var loudest = Long.Describe(frame, target, Tuning, ref features);
        Long.DescribeLevels(frame + LaterFrames, target, Tuning, loudest, ref features);
    }

    /// <summary>How the power at some partials moves around the frame; without partials, that of the pick's noise.</summary>
    void DescribeEnvelope(long frame, ReadOnlySpan<float> partials, ref FeatureWriter features)
    {
        const int FirstNoiseBin = 80;

        Span<float> envelope = stackalloc float[Lags];
        var loudest = 0f;
        for (var lag = 0; lag < Lags; lag++)
        {
            var power = moments[frame + FirstLag + lag].Power;
            var sum = 1e-11f;
            foreach (var hertz in partials)
                sum += Contrast.Read(power, hertz * Tuning * moments.BinsPerHertz);
            for (var bin = FirstNoiseBin; partials.IsEmpty && bin < power.Length; bin += 2)
                sum += power[bin];
            envelope[lag] = sum;
            loudest = Math.Max(loudest, sum);
        }
        foreach (var sum in envelope)
            features.Add(Math.Max(-3, 0.5f * MathF.Log(sum / loudest)) + 1);
    }
}
