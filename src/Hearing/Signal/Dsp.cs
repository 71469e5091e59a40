using System.Numerics;
using System.Runtime.InteropServices;

namespace Vesk.Hearing;

/// <summary>Small sums and shapes that all signal code needs.</summary>
static class Dsp
{
    public static float Dot(ReadOnlySpan<float> a, ReadOnlySpan<float> b)
    {
        var left = MemoryMarshal.Cast<float, Vector<float>>(a);
        var right = MemoryMarshal.Cast<float, Vector<float>>(b);
        var sums = Vector<float>.Zero;
        for (var i = 0; i < left.Length; i++)
            sums = Vector.MultiplyAddEstimate(left[i], right[i], sums);
        var sum = Vector.Sum(sums);
        for (var i = left.Length * Vector<float>.Count; i < a.Length; i++)
            sum += a[i] * b[i];
        return sum;
    }

    public static float MeanPower(ReadOnlySpan<float> samples) => Dot(samples, samples) / Math.Max(1, samples.Length);

    public static float Rms(ReadOnlySpan<float> samples) => MathF.Sqrt(MeanPower(samples));

    /// <summary>The mean power with the high frequencies stressed, of all samples but the first.</summary>
    public static float Treble(ReadOnlySpan<float> samples)
    {
        var sum = 0f;
        for (var i = 1; i < samples.Length; i++)
        {
            var change = samples[i] - 0.95f * samples[i - 1];
            sum += change * change;
        }
        return sum / (samples.Length - 1);
    }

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
}
