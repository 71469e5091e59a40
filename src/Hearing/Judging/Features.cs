namespace Vesk.Hearing;

/// <summary>
/// What the nets are told about "this note begins at this frame". Each description begins with the one before it: the glance and
/// the quick one need 53 ms of sound after the frame, the careful one 124 ms. Any change here calls for `Hear train`.
/// </summary>
sealed class Features(Listener listener)
{
    const int FirstLag = -5;
    const int Lags = 14;
    const int LaterFrames = 8;
    const int BriefLength = 1376;

    static readonly int[] PartialLags = [-8, -3, 0, 2, 5, 8];

    readonly Spectrogram moments = new(listener.Clean, length: 512, size: 512, lead: 256, bins: 224);
    readonly Contrast sharp = new(listener, BriefLength, size: 4096, taper: 0.5);

    public static int GlanceCount => Contrast.FeatureCount + 3 * Lags + Target.Partials + 3;

    public static int QuickCount =>
        GlanceCount + Contrast.WideFeatureCount + Target.PlaceCount - Target.Partials + PartialLags.Length * Target.Partials;

    public static int CarefulCount => QuickCount + Contrast.WideFeatureCount + Target.NearPlaces;

    public Contrast Brief { get; } = new(listener, BriefLength, size: 2048);

    public Contrast Long { get; } = new(listener, length: 2048, size: 4096);

    /// <summary>The factor by which the instrument is out of tune.</summary>
    public float Tuning { get; set; } = 1;

    public bool CanDescribeQuickly(long frame) => Brief.Heard.End(frame) <= listener.Count;

    public bool CanDescribeCarefully(long frame) => Long.Heard.End(frame + LaterFrames) <= listener.Count;

    /// <summary>Gives one of the three descriptions, according to the length of <paramref name="values"/>.</summary>
    public void Describe(long frame, Target target, Span<float> values)
    {
        var features = new FeatureWriter(values);
        Brief.Describe(frame, target, Tuning, ref features);
        DescribeEnvelope(frame, target.Places.AsSpan(0, 3), ref features);
        DescribeEnvelope(frame, target.Places.AsSpan(3, 7), ref features);
        DescribeEnvelope(frame, [], ref features);
        features.Add(target.Shared.AsSpan(..Target.Partials));
        features.Add((target.Midi - 62) / 15f);
        features.Add(target.ChordSize > 1 ? 1 : 0);
        features.Add(Math.Min(target.ChordSize, 6) / 3f - 1);
        if (features.IsFull)
            return;

        var loudest = sharp.DescribeWidely(frame, target, Tuning, ref features);
        features.Add(target.Shared.AsSpan(Target.Partials..));
        foreach (var lag in PartialLags)
            foreach (var hertz in target.Places.AsSpan(0, Target.Partials))
                features.Add(Contrast.Level(PowerAt(frame + lag, hertz), loudest));
        if (features.IsFull)
            return;

        loudest = Long.DescribeWidely(frame, target, Tuning, ref features);
        Long.DescribeLevels(frame + LaterFrames, target, Tuning, loudest, ref features);
    }

    float PowerAt(long frame, float hertz) => Contrast.Read(moments[frame].Power, hertz * Tuning * moments.BinsPerHertz);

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
                sum += PowerAt(frame + FirstLag + lag, hertz);
            for (var bin = FirstNoiseBin; partials.IsEmpty && bin < power.Length; bin += 2)
                sum += power[bin];
            envelope[lag] = sum;
            loudest = Math.Max(loudest, sum);
        }
        foreach (var sum in envelope)
            features.Add(Math.Max(-3, 0.5f * MathF.Log(sum / loudest)) + 1);
    }
}
