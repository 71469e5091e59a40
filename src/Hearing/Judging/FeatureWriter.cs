namespace Vesk.Hearing;

/// <summary>Fills a net's inputs one after the other.</summary>
ref struct FeatureWriter(Span<float> features)
{
    readonly Span<float> features = features;
    int count;

    public void Add(float value) => features[count++] = value;
}
