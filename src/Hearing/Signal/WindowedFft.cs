using System.Numerics;
using FftFlat;

namespace Vesk.Hearing;

/// <summary>The spectrum of a Hann-windowed stretch, padded with zeros; a sine of amplitude 1 has magnitude 1.</summary>
sealed class WindowedFft(int length, int size)
{
    readonly RealFourierTransform fft = new(size);
    readonly double[] buffer = new double[size + 2];
    readonly float[] window = [.. Dsp.Hann(length).Select(weight => weight * 4 / length)];

    /// <summary>The result is valid until the next call.</summary>
    public ReadOnlySpan<Complex> Of(ReadOnlySpan<float> samples)
    {
        for (var i = 0; i < window.Length; i++)
            buffer[i] = samples[i] * window[i];
        buffer.AsSpan(window.Length).Clear();
        return fft.Forward(buffer);
    }
}
