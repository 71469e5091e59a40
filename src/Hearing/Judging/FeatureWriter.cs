namespace Vesk.Hearing;

/// <summary>Fills a net's inputs one after the other.</summary>
ref struct FeatureWriter(Span<float> features)
{
    readonly Span<float> features = features;
    int count;

    public readonly bool IsFull => count == features.Length;

    public void Add(float value) => features[count++] = value;

    public void Add(ReadOnlySpan<bool> flags)
    {
        foreach (var flag in flags)
            Add(flag ? 1 : 0);
    }
}
