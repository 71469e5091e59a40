using System.Numerics;
using System.Runtime.InteropServices;

namespace Vesk.Hear;

/// <summary>Fits a net to examples with Adam, the rate falling to zero.</summary>
sealed class Trainer
{
    const int Batch = 256;
    const float HighestRate = 0.001f;
    const float WeightDecay = 0.05f;
    const int DroppedEvery = 24;

    readonly int inputs;
    readonly Layer[] layers;
    readonly float[] batch;
    readonly Random random = new(1);
    float[]? mean;
    int stepsDone;

    public Trainer(int inputs, params int[] hidden)
    {
        this.inputs = inputs;

        // Only the first unit of the last layer is used; the rest is there to fill the matrix.
        var paddedInputs = (inputs + Matrix.RowMultiple - 1) / Matrix.RowMultiple * Matrix.RowMultiple;
        int[] widths = [paddedInputs, .. hidden, Matrix.ColumnMultiple];
        layers = [.. widths.Zip(widths.Skip(1), (from, to) => new Layer(from, to, random))];
        batch = new float[Batch * widths[0]];
    }

    /// <summary>Learns from examples picked at random, while the course goes from one share of its length to another.</summary>
    public void Fit(IReadOnlyList<Example> examples, int picks, double from, double to)
    {
        var some = examples.Take(20000);
        mean ??= [.. Enumerable.Range(0, inputs).Select(i => (float)some.Average(example => example.Features[i]))];
        var steps = picks / Batch;
        for (var step = 0; step < steps; step++)
        {
            var rate = HighestRate * Math.Min(++stepsDone / 300.0, 1 - double.Lerp(from, to, (double)step / steps));
            Step(examples, mean, (float)rate);
        }
    }

    void Step(IReadOnlyList<Example> examples, float[] mean, float rate)
    {
        Span<bool> begins = stackalloc bool[Batch];
        for (var row = 0; row < Batch; row++)
        {
            var values = batch.AsSpan(row * layers[0].Inputs, inputs);
            (var features, begins[row]) = examples[random.Next(examples.Count)];
            for (var i = 0; i < values.Length; i++)
                values[i] = (features[i] - mean[i]) * Example.Step;
            for (var dropped = inputs / DroppedEvery; dropped > 0; dropped--)
                values[random.Next(inputs)] = 0;
        }
        for (var depth = 0; depth < layers.Length; depth++)
            layers[depth].Forward(InputOf(depth), isLast: depth == layers.Length - 1);

        var last = layers[^1];
        for (var row = 0; row < Batch; row++)
        {
            var likelihood = 1 / (1 + Math.Exp(-last.Output[row * last.Units]));
            last.Error[row * last.Units] = (float)(likelihood - (begins[row] ? 1 : 0)) / Batch;
        }
        for (var depth = layers.Length - 1; depth >= 0; depth--)
            layers[depth].Backward(InputOf(depth), depth > 0 ? layers[depth - 1].Error : null, rate);
    }

    float[] InputOf(int depth) => depth == 0 ? batch : layers[depth - 1].Output;

    public Net ToNet()
    {
        var result = layers.Select(layer =>
        {
            var units = layer == layers[^1] ? 1 : layer.Units;
            var weights = Matrix.Transpose(layer.Weights.Values, layer == layers[0] ? inputs : layer.Inputs, units, layer.Units);
            return new Net.Layer(weights, layer.Biases.Values[..units]);
        }).ToArray();

        // The engine does not subtract the mean, so the first biases take it up.
        for (var unit = 0; unit < result[0].Biases.Length; unit++)
            result[0].Biases[unit] -= Example.Step * Dsp.Dot(mean, result[0].Weights.AsSpan(unit * inputs, inputs));
        return new Net(result);
    }

    static Span<Vector<float>> Wide(float[] values) => MemoryMarshal.Cast<float, Vector<float>>(values.AsSpan());

    /// <summary>Scales what belongs to units that are below zero.</summary>
    static void Rectify(float[] values, float[] outputs)
    {
        Span<Vector<float>> scaled = Wide(values), signs = Wide(outputs);
        for (var i = 0; i < scaled.Length; i++)
            scaled[i] = Vector.ConditionalSelect(Vector.IsPositive(signs[i]), scaled[i], scaled[i] * Net.Leak);
    }

    sealed class Layer(int inputs, int units, Random random)
    {
        public int Inputs => inputs;

        public int Units => units;

        public Parameters Weights { get; } = new([.. new float[inputs * units].Select(_ => random.Noise() / MathF.Sqrt(inputs))]);

        public Parameters Biases { get; } = new(new float[units]);

        public float[] Output { get; } = new float[Batch * units];

        public float[] Error { get; } = new float[Batch * units];

        public void Forward(float[] input, bool isLast)
        {
            Matrix.Multiply(input, inputs, 1, Weights.Values, Output, Batch, inputs, units);
            Span<Vector<float>> outputs = Wide(Output), biases = Wide(Biases.Values);
            for (var i = 0; i < outputs.Length; i++)
                outputs[i] += biases[i % biases.Length];
            if (!isLast)
                Rectify(Output, Output);
        }

        public void Backward(float[] input, float[]? inputError, float rate)
        {
            if (inputError is not null)
            {
                var turned = Matrix.Transpose(Weights.Values, inputs, units, units);
                Matrix.Multiply(Error, units, 1, turned, inputError, Batch, units, inputs);
                Rectify(inputError, input);
            }
            Matrix.Multiply(input, 1, inputs, Error, Weights.Gradient, inputs, Batch, units);
            Array.Clear(Biases.Gradient);
            Span<Vector<float>> errors = Wide(Error), sums = Wide(Biases.Gradient);
            for (var i = 0; i < errors.Length; i++)
                sums[i % sums.Length] += errors[i];
            Weights.Update(rate, WeightDecay);
            Biases.Update(rate, 0);
        }
    }

    sealed class Parameters(float[] values)
    {
        readonly float[] momentum = new float[values.Length];
        readonly float[] variance = new float[values.Length];

        public float[] Values => values;

        public float[] Gradient { get; } = new float[values.Length];

        public void Update(float rate, float decay)
        {
            Span<Vector<float>> value = Wide(values), gradient = Wide(Gradient), mean = Wide(momentum), spread = Wide(variance);
            for (var i = 0; i < value.Length; i++)
            {
                mean[i] += 0.1f * (gradient[i] - mean[i]);
                spread[i] += 0.005f * (gradient[i] * gradient[i] - spread[i]);
                value[i] -= rate * (mean[i] / (Vector.SquareRoot(spread[i]) + new Vector<float>(1e-7f)) + decay * value[i]);
            }
        }
    }
}
