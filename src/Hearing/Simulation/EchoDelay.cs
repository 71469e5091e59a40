using System.Numerics;

namespace Vesk.Hearing;

/// <summary>Finds how late a track is heard in a recording. Devices have a measured latency; files come without one.</summary>
static class EchoDelay
{
    const int Size = 1 << 17;
    const int MostPieces = 32;
    const int Earliest = -Sound.DeviceRate / 5;
    const int Latest = Sound.DeviceRate * 6 / 10;
    const int HighestBin = Size / 8;
    const float AboveChance = 10;

    /// <summary>In frames; null when the track is not heard. Both are mono at <see cref="Sound.DeviceRate"/>.</summary>
    public static int? Between(float[] track, float[] recording)
    {
        var likeness = Correlate(track, recording);
        var best = likeness.Max();
        if (!(best > AboveChance * Dsp.Rms(likeness)))
            return null;

        // A reflection may be louder than the direct sound, but never earlier.
        return Earliest + Array.FindIndex(likeness, value => value > 0.6f * best);
    }

    /// <summary>Compares phases only, so that held notes, which match at many delays, do not prevail.</summary>
    static float[] Correlate(float[] track, float[] recording)
    {
        var played = new WindowedFft(Size, Size);
        var heard = new WindowedFft(Size, Size);
        var sum = new Fft(Size);
        var length = Math.Min(track.Length, recording.Length);
        for (var centre = 0; centre < length; centre += Math.Max(Size / 2, length / MostPieces))
        {
            var one = played.Of(Around(track, centre));
            var other = heard.Of(Around(recording, centre));
            for (var bin = 1; bin < HighestBin; bin++)
            {
                var product = other[bin] * Complex.Conjugate(one[bin]);
                product /= Math.Sqrt(Dsp.Power(product)) + 1e-14;
                sum.Re[bin] += (float)product.Real;
                sum.Im[bin] += (float)product.Imaginary;
            }
        }
        var lags = new float[Size];
        sum.Inverse(lags);
        return [.. Enumerable.Range(Earliest, Latest - Earliest).Select(lag => Math.Abs(lags[lag & (Size - 1)]))];
    }

    static float[] Around(float[] signal, int centre)
    {
        var piece = new float[Size];
        var start = centre - Size / 2;
        signal.AsSpan(Math.Max(0, start)..Math.Min(signal.Length, start + Size)).CopyTo(piece.AsSpan(Math.Max(0, -start)));
        return piece;
    }
}
