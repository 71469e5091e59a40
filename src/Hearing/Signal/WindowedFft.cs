using System.Numerics;

namespace Vesk.Hearing;

/// <summary>The spectrum of a Hann-windowed stretch, padded with zeros; a sine of amplitude 1 has magnitude 1.</summary>
/// <param name="taper">The share of the window that slopes. Less tells near tones apart better, but leaks more.</param>
sealed class WindowedFft(int length, int size, double taper = 1)
{
    readonly Fft fft = new(size);
    readonly float[] buffer = new float[size];
    readonly Complex[] spectrum = new Complex[size / 2 + 1];
    readonly float[] window = Window(length, Dsp.Hann((int)(taper * length)));

    /// <summary>The result is valid until the next call.</summary>
    public (float[] Re, float[] Im) PartsOf(ReadOnlySpan<float> samples)
    {
        Dsp.Product(window, samples, buffer);
        fft.Forward(buffer);
        return (fft.Re, fft.Im);
    }

    /// <inheritdoc cref="PartsOf"/>
    public ReadOnlySpan<Complex> Of(ReadOnlySpan<float> samples)
    {
        var (re, im) = PartsOf(samples);
        for (var bin = 0; bin < re.Length; bin++)
            spectrum[bin] = new Complex(re[bin], im[bin]);
        return spectrum;
    }

    static float[] Window(int length, float[] slopes)
    {
        var half = slopes.Length / 2;
        var flat = length - slopes.Length;
        float[] weights = [.. slopes[..half], .. Enumerable.Repeat(1f, flat), .. slopes[half..]];
        return Array.ConvertAll(weights, weight => weight * 4 / (length + flat));
    }
}
