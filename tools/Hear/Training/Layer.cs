using System.Numerics;

namespace Vesk.Hear;

/// <summary>The weights of one layer while they are learnt, one row of units for each input; the biases are a last row.</summary>
sealed class Layer
{
    const float Decay = 0.06f;

    readonly float[] momentum;
    readonly float[] variance;

    public Layer(int inputs, int units, Random random)
    {
        Inputs = inputs;
        Units = units;
        Turned = new float[inputs * units];
        Values = [.. Turned.Select(_ => random.Noise() / MathF.Sqrt(inputs)), .. new float[units]];
        momentum = new float[Values.Length];
        variance = new float[Values.Length];
        Matrix.Transpose(Values, inputs, units, Turned);
    }

    public Layer(Net.Layer known)
    {
        Inputs = known.Weights.Length / known.Biases.Length;
        Units = known.Biases.Length;
        Turned = [.. known.Weights];
        Values = [.. Turned, .. known.Biases];
        momentum = new float[Values.Length];
        variance = new float[Values.Length];
        Matrix.Transpose(Turned, Units, Inputs, Values);
    }

    public int Inputs { get; }

    public int Units { get; }

    public float[] Values { get; }

    /// <summary>The weights with one row of inputs for each unit.</summary>
    public float[] Turned { get; }

    public Span<float> Biases => Values.AsSpan(Turned.Length);

    /// <param name="widths">The number of inputs, then each layer's number of units.</param>
    public static Layer[] Stack(Random random, params int[] widths) =>
        [.. widths.Zip(widths.Skip(1), (inputs, units) => new Layer(inputs, units, random))];

    public static Net ToNet(IEnumerable<Layer> layers) =>
        new([.. layers.Select(layer => new Net.Layer([.. layer.Turned], [.. layer.Biases]))]);

    /// <summary>One step of Adam.</summary>
    public void Update(float[] gradient, float rate)
    {
        Span<Vector<float>> value = Dsp.Lanes(Values), slope = Dsp.Lanes(gradient);
        Span<Vector<float>> mean = Dsp.Lanes(momentum), spread = Dsp.Lanes(variance);
        for (var i = 0; i < value.Length; i++)
        {
            mean[i] += 0.1f * (slope[i] - mean[i]);
            spread[i] += 0.005f * (slope[i] * slope[i] - spread[i]);
            value[i] -= rate * mean[i] / (Vector.SquareRoot(spread[i]) + new Vector<float>(1e-7f));
        }
        Dsp.Add(Values.AsSpan(..Turned.Length), Values, -rate * Decay);
        Matrix.Transpose(Values, Inputs, Units, Turned);
    }
}
