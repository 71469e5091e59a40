using System.Numerics;
using System.Runtime.InteropServices;

namespace Vesk.Hearing;

/// <summary>Finds the steady tones that stand out of the noise in a stretch of sound.</summary>
/// <param name="lengths">The lengths that a stretch may have.</param>
sealed class PeakFinder(params int[] lengths)
{
    public const double LowestHertz = 56;
    public const int MostPeaks = 96;

    const int Size = 8192;
    const double BinHertz = (double)Listener.Rate / Size;
    const int Bins = 1920;
    const int NoiseBand = 160;
    const float AboveNoise = 4.5f;
    const float BelowStrongest = 0.002f;

    // Clipping repeats the thump of the body, and a string that rings on, on both sides of every partial. These tones are soft,
    // but so many and so evenly spaced that they would pass for a lower note. Their level against the strongest now and before:
    const double DistortionByThump = 0.1;
    const double DistortionByEarlier = 0.25;

    readonly Fft fft = new(Size);
    readonly float[][] windows = [.. lengths.Select(length => Array.ConvertAll(Dsp.Hann(length), weight => weight * 4 / length))];
    readonly float[] buffer = new float[Size];
    readonly float[] level = new float[Bins];
    readonly Background earlier = new(Size, Bins);
    readonly List<Peak> peaks = new(MostPeaks);
    bool isRoomUnknown;

    /// <summary>From now on, what sounds in these samples counts for little: hum, and strings that ring on.</summary>
    /// <param name="isBeforeListening">They tell nothing of the room, so whatever could be hum is taken for it.</param>
    public void Disregard(ReadOnlySpan<float> samples, bool isBeforeListening)
    {
        Transform(samples);
        earlier.Keep(fft);
        isRoomUnknown = isBeforeListening;
    }

    /// <summary>Lowest first; valid until the next call.</summary>
    /// <param name="lag">How much later they begin than as many disregarded ones, if so soon that a tone keeps its phase.</param>
    public ReadOnlySpan<Peak> Find(ReadOnlySpan<float> samples, int? lag = null)
    {
        Transform(samples);
        var strongest = Dsp.Magnitudes(fft.Re, fft.Im, level);
        var least = BelowStrongest * strongest;
        var width = (double)Listener.Rate / samples.Length;
        var clipping = Clipping(samples);
        var distortion = clipping * (DistortionByThump * strongest + DistortionByEarlier * earlier.Strongest);
        peaks.Clear();
        var lobe = 3 * Size / samples.Length;
        var noise = 0f;
        var first = (int)(LowestHertz / BinHertz);
        for (var bin = first; bin < Bins - 2 * lobe && peaks.Count < MostPeaks; bin++)
        {
            if ((bin - first) % (NoiseBand / 4) == 0)
                noise = LowerThird(level.AsSpan(Math.Clamp(bin - NoiseBand / 3, 0, Bins - NoiseBand), NoiseBand));
            if (level[bin] < Math.Max(AboveNoise * noise, least) || !IsPeak(bin, lobe))
                continue;
            var top = bin + Dsp.PeakOffset(Math.Log(level[bin - 1]), Math.Log(level[bin]), Math.Log(level[bin + 1]));
            var fresh = lag is null
                ? earlier.Excess(bin, level[bin])
                : earlier.Change(fft, top, level[bin], lag.Value, lobe / 3, clipping);
            var genuine = level[bin] / double.Hypot(level[bin], distortion);
            var peak = new Peak(top * BinHertz, level[bin], noise, earlier[bin], genuine * fresh, genuine, width);
            if (!IsHum(peak))
                peaks.Add(peak);
        }
        return CollectionsMarshal.AsSpan(peaks);
    }

    /// <summary>How badly the samples are clipped, from 0 to 1.</summary>
    static double Clipping(ReadOnlySpan<float> samples)
    {
        // The filters on the way from the converter tilt and ripple the flat tops.
        const float Ceiling = 0.9f;

        var clipped = 0;
        foreach (var sample in samples)
            clipped += Math.Abs(sample) > Ceiling ? 1 : 0;
        return Math.Sqrt((double)clipped / samples.Length);
    }

    /// <summary>Low, soft, as loud as before, and at a multiple of 50 or 60 Hz as nearly as the noise lets one tell.</summary>
    bool IsHum(Peak peak)
    {
        const double HighestHertz = 520;
        const double Loudest = 0.03;
        const double Wavering = 0.3;

        var blur = 3 * peak.Noise;
        var apart = Math.Min(Math.Abs(Math.IEEERemainder(peak.Hertz, 50)), Math.Abs(Math.IEEERemainder(peak.Hertz, 60)));
        return peak is { Hertz: < HighestHertz, Amplitude: < Loudest }
            && apart < 1 + blur / peak.Amplitude * peak.Width
            && (isRoomUnknown || Math.Abs(peak.Amplitude - peak.Earlier) < Wavering * peak.Earlier + blur);
    }

    void Transform(ReadOnlySpan<float> samples)
    {
        Dsp.Product(windows[lengths.IndexOf(samples.Length)], samples, buffer);
        buffer.AsSpan(samples.Length).Clear();
        fft.Forward(buffer);
    }

    /// <summary>Found bit by bit, which is much faster than sorting: positive floats are in the order of their bits.</summary>
    static float LowerThird(ReadOnlySpan<float> levels)
    {
        const int LastBit = 1 << 18;

        var found = 0;
        for (var bit = 1 << 30; bit >= LastBit; bit >>= 1)
        {
            var below = Vector<int>.Zero;
            foreach (var bits in MemoryMarshal.Cast<float, Vector<int>>(levels))
                below -= Vector.LessThan(bits, new Vector<int>(found | bit));
            found |= Vector.Sum(below) <= levels.Length / 3 ? bit : 0;
        }
        return BitConverter.Int32BitsToSingle(found);
    }

    /// <summary>The highest of its lobe, and no side lobe of something much stronger.</summary>
    bool IsPeak(int bin, int lobe)
    {
        for (var distance = 1; distance <= 2 * lobe; distance++)
        {
            var neighbour = Math.Max(level[Math.Max(0, bin - distance)], level[bin + distance]);
            if (neighbour > level[bin] * (distance <= lobe / 2 ? 1 : 20))
                return false;
        }
        return true;
    }
}
