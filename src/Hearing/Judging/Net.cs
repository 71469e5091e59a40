using System.Runtime.CompilerServices;

namespace Vesk.Hearing;

/// <summary>A small fully connected net whose last layer is linear.</summary>
sealed class Net(Net.Layer[] layers)
{
    public const float Leak = 0.1f;

    readonly int widestLayer = layers.Max(layer => layer.Biases.Length);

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

    /// <summary>
    /// Works out as many of its first outputs as there is room for. Some inputs, given one after the other, take less time together.
    /// </summary>
    [SkipLocalsInit]
    public void Run(ReadOnlySpan<float> inputs, Span<float> result, int count = 1)
    {
        var size = widestLayer * count;
        Span<float> room = stackalloc float[2 * size];
        scoped var values = inputs;
        for (var depth = 0; depth < layers.Length; depth++)
        {
            var (weights, biases) = layers[depth];
            var isLast = depth == layers.Length - 1;
            var outputs = isLast ? result : room.Slice(depth % 2 * size, biases.Length * count);
            Dsp.Multiply(weights, values, outputs, count);
            var height = outputs.Length / count;
            for (var first = 0; first < outputs.Length; first += height)
                Dsp.Bend(outputs.Slice(first, height), biases, isLast ? 1 : Leak);
            values = outputs;
        }
    }

    /// <param name="Weights">One row of inputs for each unit.</param>
    public sealed record Layer(float[] Weights, float[] Biases);
}
