using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vesk.Hearing;

/// <summary>Small sums and shapes that all signal code needs.</summary>
static class Dsp
{
    public static float Dot(ReadOnlySpan<float> a, ReadOnlySpan<float> b)
    {
        ReadOnlySpan<Vector<float>> left = Wide(a), right = Wide(b);
        var sums = Vector<float>.Zero;
        for (var i = 0; i < left.Length; i++)
            sums = Vector.MultiplyAddEstimate(left[i], right[i], sums);
        return Finish(sums, a, b);
    }

    /// <summary>
    /// A matrix, given row by row, times some columns, given one after the other. Four sums run side by side, and four rows at a
    /// time meet all columns while they are in the nearest cache, which is much faster.
    /// </summary>
    public static void Multiply(ReadOnlySpan<float> matrix, ReadOnlySpan<float> columns, Span<float> result, int count = 1)
    {
        var width = columns.Length / count;
        var height = result.Length / count;
        var row = 0;
        for (; row + 4 <= height; row += 4)
        {
            for (var i = 0; i < count; i++)
                MultiplyFour(matrix[(row * width)..], columns.Slice(i * width, width), result[(i * height + row)..]);
        }
        for (; row < height; row++)
        {
            for (var i = 0; i < count; i++)
                result[i * height + row] = Dot(columns.Slice(i * width, width), matrix[(row * width)..]);
        }
    }

    /// <summary>Multiplies value by value, as many as the first has.</summary>
    public static void Product(ReadOnlySpan<float> a, ReadOnlySpan<float> b, Span<float> result)
    {
        ReadOnlySpan<Vector<float>> left = Wide(a), right = Wide(b);
        var products = Lanes(result);
        for (var i = 0; i < left.Length; i++)
            products[i] = left[i] * right[i];
        for (var i = left.Length * Vector<float>.Count; i < a.Length; i++)
            result[i] = a[i] * b[i];
    }

    public static void Add(ReadOnlySpan<float> values, Span<float> sum, float gain = 1)
    {
        var more = Wide(values);
        var sums = Lanes(sum);
        for (var i = 0; i < more.Length; i++)
            sums[i] += more[i] * gain;
        for (var i = more.Length * Vector<float>.Count; i < values.Length; i++)
            sum[i] += values[i] * gain;
    }

    /// <summary>Adds to each value, then brings those below zero nearer to it by a factor.</summary>
    public static void Bend(Span<float> values, ReadOnlySpan<float> addends, float factor)
    {
        var sums = Lanes(values);
        var more = Wide(addends);
        for (var i = 0; i < sums.Length; i++)
            sums[i] = Vector.MaxNative(more[i] + sums[i], factor * (more[i] + sums[i]));
        for (var i = sums.Length * Vector<float>.Count; i < values.Length; i++)
            values[i] = float.MaxNative(addends[i] + values[i], factor * (addends[i] + values[i]));
    }

    /// <summary>Multiplies complex numbers, given by their parts, with others; they fill whole vectors.</summary>
    public static void Turn(Span<float> real, Span<float> imaginary, ReadOnlySpan<float> byReal, ReadOnlySpan<float> byImaginary)
    {
        Span<Vector<float>> re = Lanes(real), im = Lanes(imaginary);
        ReadOnlySpan<Vector<float>> cos = Wide(byReal), sin = Wide(byImaginary);
        for (var i = 0; i < re.Length; i++)
            (re[i], im[i]) = (re[i] * cos[i] - im[i] * sin[i], re[i] * sin[i] + im[i] * cos[i]);
    }

    /// <summary>Fills whole vectors with the magnitudes of complex numbers, none quite zero, and returns the greatest.</summary>
    public static float Magnitudes(ReadOnlySpan<float> real, ReadOnlySpan<float> imaginary, Span<float> result)
    {
        ReadOnlySpan<Vector<float>> re = Wide(real), im = Wide(imaginary);
        var magnitudes = Lanes(result);
        var greatest = Vector<float>.Zero;
        for (var i = 0; i < magnitudes.Length; i++)
        {
            magnitudes[i] = Vector.SquareRoot(re[i] * re[i] + im[i] * im[i]) + new Vector<float>(1e-12f);
            greatest = Vector.MaxNative(greatest, magnitudes[i]);
        }
        var top = 0f;
        for (var lane = 0; lane < Vector<float>.Count; lane++)
            top = Math.Max(top, greatest[lane]);
        return top;
    }

    /// <summary>The values that fill whole vectors.</summary>
    public static Span<Vector<float>> Lanes(Span<float> values) => MemoryMarshal.Cast<float, Vector<float>>(values);

    public static float Sum(ReadOnlySpan<float> values)
    {
        var sums = Vector<float>.Zero;
        foreach (var some in Wide(values))
            sums += some;
        var sum = Vector.Sum(sums);
        foreach (var value in values[^(values.Length % Vector<float>.Count)..])
            sum += value;
        return sum;
    }

    /// <summary>The sum of the rises in amplitude from one power spectrum to another, squared; they fill whole vectors.</summary>
    public static float Rise(ReadOnlySpan<float> from, ReadOnlySpan<float> to)
    {
        ReadOnlySpan<Vector<float>> before = Wide(from), after = Wide(to);
        var sums = Vector<float>.Zero;
        for (var i = 0; i < before.Length; i++)
            sums += Vector.MaxNative(Vector.SquareRoot(after[i]) - Vector.SquareRoot(before[i]), Vector<float>.Zero);
        return Vector.Sum(sums) * Vector.Sum(sums);
    }

    /// <summary>The angle of a complex number, to a thousandth of a turn.</summary>
    public static float Turns(float re, float im)
    {
        var slope = (Math.Abs(im) - Math.Abs(re)) / (Math.Abs(im) + Math.Abs(re) + 1e-35f);
        var inQuadrant = slope * (0.15468f - 0.03045f * slope * slope);
        return MathF.CopySign(0.25f - MathF.CopySign(0.125f - inQuadrant, re), im);
    }

    public static float MeanPower(ReadOnlySpan<float> samples) => Dot(samples, samples) / Math.Max(1, samples.Length);

    public static float Rms(ReadOnlySpan<float> samples) => MathF.Sqrt(MeanPower(samples));

    /// <summary>The mean power with the high frequencies stressed, of all samples but the first.</summary>
    public static float Treble(ReadOnlySpan<float> samples)
    {
        ReadOnlySpan<Vector<float>> before = Wide(samples[..^1]), after = Wide(samples[1..]);
        var sums = Vector<float>.Zero;
        for (var i = 0; i < after.Length; i++)
            sums += (after[i] - 0.95f * before[i]) * (after[i] - 0.95f * before[i]);
        var sum = Vector.Sum(sums);
        for (var i = after.Length * Vector<float>.Count + 1; i < samples.Length; i++)
            sum += (samples[i] - 0.95f * samples[i - 1]) * (samples[i] - 0.95f * samples[i - 1]);
        return sum / (samples.Length - 1);
    }

    public static double Square(double value) => value * value;

    public static double Power(Complex value) => value.Real * value.Real + value.Imaginary * value.Imaginary;

    public static float[] Hann(int length) =>
        [.. Enumerable.Range(0, length).Select(i => (float)(0.5 - 0.5 * Math.Cos(Math.Tau * (i + 0.5) / length)))];

    /// <summary>One tap of a Blackman-windowed low-pass; the cutoff is a share of half the sample rate.</summary>
    public static double LowPass(double offset, double cutoff, int width)
    {
        var sinc = offset == 0 ? cutoff : Math.Sin(Math.PI * cutoff * offset) / (Math.PI * offset);
        var angle = Math.Tau * offset / width;
        return sinc * (0.42 + 0.5 * Math.Cos(angle) + 0.08 * Math.Cos(2 * angle));
    }

    /// <summary>Where, from -0.5 to 0.5, the parabola through a peak and its neighbours has its top.</summary>
    public static double PeakOffset(double before, double peak, double after)
    {
        var curvature = before - 2 * peak + after;
        return curvature >= 0 ? 0 : Math.Clamp(0.5 * (before - after) / curvature, -0.5, 0.5);
    }

    static ReadOnlySpan<Vector<float>> Wide(ReadOnlySpan<float> values) => MemoryMarshal.Cast<float, Vector<float>>(values);

    /// <param name="a">Four rows; more may follow.</param>
    static void MultiplyFour(ReadOnlySpan<float> a, ReadOnlySpan<float> column, Span<float> result)
    {
        ReadOnlySpan<float> b = a[column.Length..], c = b[column.Length..], d = c[column.Length..];
        var values = Wide(column);
        ReadOnlySpan<Vector<float>> wideA = Wide(a), wideB = Wide(b), wideC = Wide(c), wideD = Wide(d);
        Vector<float> sumA = default, sumB = default, sumC = default, sumD = default;
        for (var i = 0; i < values.Length; i++)
        {
            sumA = Vector.MultiplyAddEstimate(values[i], wideA[i], sumA);
            sumB = Vector.MultiplyAddEstimate(values[i], wideB[i], sumB);
            sumC = Vector.MultiplyAddEstimate(values[i], wideC[i], sumC);
            sumD = Vector.MultiplyAddEstimate(values[i], wideD[i], sumD);
        }
        result[0] = Finish(sumA, column, a);
        result[1] = Finish(sumB, column, b);
        result[2] = Finish(sumC, column, c);
        result[3] = Finish(sumD, column, d);
    }

    /// <summary>Adds up the lanes, and the products that filled no whole vector.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static float Finish(Vector<float> sums, ReadOnlySpan<float> a, ReadOnlySpan<float> b)
    {
        var sum = Vector.Sum(sums);
        for (var i = a.Length - a.Length % Vector<float>.Count; i < a.Length; i++)
            sum += a[i] * b[i];
        return sum;
    }
}
