namespace Vesk.Hearing;

/// <summary>Fills a net's inputs one after the other.</summary>
ref struct FeatureWriter(Span<float> features)
{
    /// <summary>A step of 1 is 14.5 dB.</summary>
    const float PerBit = 0.3f * 0.6931f / (1 << 23);

    readonly Span<float> features = features;
    int count;

    public void Add(float value) => features[count++] = value;

    public void Add(bool flag) => Add(flag ? 1 : 0);

    public void Add(scoped ReadOnlySpan<float> values)
    {
        values.CopyTo(features[count..]);
        count += values.Length;
    }

    /// <summary>A power against one that is mostly greater.</summary>
    public void AddLevel(float power, float loudest) => Add(Compare(power, loudest, -4, 2) + 1);

    public void AddRatio(float power, float other) => Add(Compare(power, other, -2.5f, 2.5f));

    /// <summary>Powers against the greatest of them.</summary>
    public void AddEnvelope(scoped ReadOnlySpan<float> powers)
    {
        var loudest = Contrast.Floor;
        foreach (var power in powers)
            loudest = float.MaxNative(loudest, power);
        foreach (var power in powers)
            Add(1.6f * Compare(power + Contrast.Floor, loudest, -2.5f, 0) + 1);
    }

    public readonly void ClearRest() => features[count..].Clear();

    /// <summary>The bits of a positive float are its logarithm, to a quarter of a decibel.</summary>
    static float Compare(float power, float other, float least, float most) => float.ClampNative(
        PerBit * (BitConverter.SingleToInt32Bits(power) - BitConverter.SingleToInt32Bits(other)), least, most);
}
