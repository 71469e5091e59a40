/*
 * Runs one net over many rows and works out the slopes for its weights. The caller fills Input,
 * calls Forward, reads Output, writes Error and calls Backward, in that order. Index d of values
 * and errors belongs to the input of layer d, and index d + 1 to its output. Gradients grow with
 * each Backward until they are cleared from outside.
 */
using System.Numerics;

namespace Vesk.Hear;

/// <summary>Takes a batch of rows forward through a net's layers and their errors back, adding up the gradients.</summary>
sealed class Pass(Layer[] layers, int capacity)
{
    readonly float[][] values = Rows(layers, capacity);
    readonly float[][] errors = Rows(layers, capacity);
    /// <summary>
    /// Multiply overwrites its result, so a product lands here before it is added to Gradients; the
    /// largest layer sets the length.
    /// </summary>
    readonly float[] gradient = new float[layers.Max(layer => layer.Values.Length)];
    int rows;

    /// <summary>One for each layer; whoever uses them clears them.</summary>
    public float[][] Gradients { get; } = [.. layers.Select(layer => new float[layer.Values.Length])];

    public Span<float> Input(int row) => values[0].AsSpan(row * layers[0].Inputs, layers[0].Inputs);

    /// <summary>
    /// Filled only by Backward with toInputs set.
    /// </summary>
    public Span<float> InputError(int row) => errors[0].AsSpan(row * layers[0].Inputs, layers[0].Inputs);

    public Span<float> Output(int row, int count = 1) => values[^1].AsSpan(row * layers[^1].Units, count * layers[^1].Units);

    public Span<float> Error(int row, int count = 1) => errors[^1].AsSpan(row * layers[^1].Units, count * layers[^1].Units);

    public void Forward(int count)
    {
        // Rounded up for Multiply: 13 rows become 16, and the capacity must allow for that.
        rows = (count + Matrix.RowMultiple - 1) / Matrix.RowMultiple * Matrix.RowMultiple;
        foreach (var (depth, layer) in layers.Index())
        {
            Matrix.Multiply(values[depth], layer.Inputs, 1, layer.Values, values[depth + 1], rows, layer.Inputs, layer.Units);
            for (var row = 0; row < rows; row++)
                Dsp.Add(layer.Biases, values[depth + 1].AsSpan(row * layer.Units));
            if (layer != layers[^1])
                Rectify(values[depth + 1].AsSpan(..(rows * layer.Units)), values[depth + 1]);
        }
        // Rows that are mere padding keep an error of zero, so whatever their inputs hold adds
        // nothing to the gradients.
        Error(0, rows).Clear();
    }

    public void Backward(bool toInputs)
    {
        for (var depth = layers.Length - 1; depth >= 0; depth--)
        {
            var layer = layers[depth];
            var error = errors[depth + 1];
            // The steps 1 and Inputs read the values transposed: the gradient at (input, unit) is
            // the sum of value × error over the rows.
            Matrix.Multiply(values[depth], 1, layer.Inputs, error, gradient, layer.Inputs, rows, layer.Units);
            Dsp.Add(gradient.AsSpan(..layer.Turned.Length), Gradients[depth]);
            for (var row = 0; row < rows; row++)
                Dsp.Add(error.AsSpan(row * layer.Units, layer.Units), Gradients[depth].AsSpan(layer.Turned.Length));
            if (depth > 0 || toInputs)
                Matrix.Multiply(error, layer.Units, 1, layer.Turned, errors[depth], rows, layer.Units, layer.Inputs);
            // The slope depends on the sign before rectifying, which the rectified value still
            // shows as long as Leak is positive.
            if (depth > 0)
                Rectify(errors[depth].AsSpan(..(rows * layer.Inputs)), values[depth]);
        }
    }

    static float[][] Rows(Layer[] layers, int capacity) =>
        [new float[capacity * layers[0].Inputs], .. layers.Select(layer => new float[capacity * layer.Units])];

    /// <summary>Scales what belongs to units that are below zero.</summary>
    static void Rectify(Span<float> values, float[] outputs)
    {
        Span<Vector<float>> scaled = Dsp.Lanes(values), signs = Dsp.Lanes(outputs);
        for (var i = 0; i < scaled.Length; i++)
            scaled[i] = Vector.ConditionalSelect(Vector.IsPositive(signs[i]), scaled[i], scaled[i] * Net.Leak);
    }
}
