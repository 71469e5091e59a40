using System.Runtime.CompilerServices;

namespace Vesk.Hearing;

/// <summary>A small fully connected net whose last layer is linear.</summary>
sealed class Net(Net.Layer[] layers)
{
    public const float Leak = 0.1f;

    const int WidestLayer = 512;

    public IReadOnlyList<Layer> Layers => layers;

    /// <summary>The number of layers, then each one's weights and biases: a count and that many half floats.</summary>
    public static Net Read(BinaryReader reader)
    {
        return new Net([.. Enumerable.Range(0, reader.ReadInt32()).Select(_ => new Layer(ReadValues(), ReadValues()))]);

        float[] ReadValues() => [.. Enumerable.Range(0, reader.ReadInt32()).Select(_ => (float)reader.ReadHalf())];
    }

    public void Write(BinaryWriter writer)
    {
        writer.Write(layers.Length);
        foreach (var values in layers.SelectMany(layer => new[] { layer.Weights, layer.Biases }))
        {
            writer.Write(values.Length);
            foreach (var value in values)
                writer.Write((Half)value);
        }
    }

    /// <summary>Works out as many of its first outputs as there is room for.</summary>
    [SkipLocalsInit]
    public void Run(ReadOnlySpan<float> inputs, Span<float> result)
    {
        Span<float> room = stackalloc float[2 * WidestLayer];
        scoped var values = inputs;
        for (var depth = 0; depth < layers.Length; depth++)
        {
            var (weights, biases) = layers[depth];
            var isLast = depth == layers.Length - 1;
            var outputs = isLast ? result : room.Slice(depth % 2 * WidestLayer, biases.Length);
            Dsp.Multiply(weights, values, outputs);
            for (var unit = 0; unit < outputs.Length; unit++)
            {
                var sum = biases[unit] + outputs[unit];
                outputs[unit] = isLast ? sum : float.MaxNative(sum, Leak * sum);
            }
            values = outputs;
        }
    }

    /// <param name="Weights">One row of inputs for each unit.</param>
    public sealed record Layer(float[] Weights, float[] Biases);
}
