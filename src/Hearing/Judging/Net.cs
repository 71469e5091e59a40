namespace Vesk.Hearing;

/// <summary>A small fully connected net with one output: the log-odds that a note begins.</summary>
sealed class Net(Net.Layer[] layers)
{
    public const float Leak = 0.1f;

    const int WidestLayer = 256;

    static readonly Lazy<Net> GlanceNet = new(() => Embedded("glance.net"));
    static readonly Lazy<Net> QuickNet = new(() => Embedded("quick.net"));
    static readonly Lazy<Net> CarefulNet = new(() => Embedded("careful.net"));

    public static Net Glance => GlanceNet.Value;

    public static Net Quick => QuickNet.Value;

    public static Net Careful => CarefulNet.Value;

    public int Inputs => layers[0].Weights.Length / layers[0].Biases.Length;

    public float Run(ReadOnlySpan<float> inputs)
    {
        Span<float> room = stackalloc float[2 * WidestLayer];
        scoped var values = inputs;
        for (var depth = 0; depth < layers.Length; depth++)
        {
            var (weights, biases) = layers[depth];
            var outputs = room.Slice(depth % 2 * WidestLayer, biases.Length);
            Dsp.Multiply(weights, values, outputs);
            for (var unit = 0; unit < outputs.Length; unit++)
            {
                var sum = biases[unit] + outputs[unit];
                outputs[unit] = sum > 0 || depth == layers.Length - 1 ? sum : Leak * sum;
            }
            values = outputs;
        }
        return values[0];
    }

    /// <summary>The number of layers, then each one's weights and biases: a count and that many half floats.</summary>
    public void Save(string path)
    {
        using var writer = new BinaryWriter(File.Create(path));
        writer.Write(layers.Length);
        foreach (var values in layers.SelectMany(layer => new[] { layer.Weights, layer.Biases }))
        {
            writer.Write(values.Length);
            foreach (var value in values)
                writer.Write((Half)value);
        }
    }

    static Net Embedded(string name)
    {
        using var reader = new BinaryReader(typeof(Net).Assembly.GetManifestResourceStream(name)!);
        return new Net([.. Enumerable.Range(0, reader.ReadInt32()).Select(_ => new Layer(ReadValues(), ReadValues()))]);

        float[] ReadValues() => [.. Enumerable.Range(0, reader.ReadInt32()).Select(_ => (float)reader.ReadHalf())];
    }

    /// <param name="Weights">One row of inputs for each unit.</param>
    public sealed record Layer(float[] Weights, float[] Biases);
}
