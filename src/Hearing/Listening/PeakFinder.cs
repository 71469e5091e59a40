using System.Runtime.InteropServices;

namespace Vesk.Hearing;

/// <summary>One partial of whatever sounds.</summary>
/// <param name="Weight">How much it says about the pitch.</param>
/// <param name="NewPower">Its power, less what is to be disregarded.</param>
readonly record struct Peak(double Hertz, double Amplitude, double Weight, double NewPower);

/// <summary>Finds the steady tones that stand out of the noise in a stretch of sound.</summary>
sealed class PeakFinder(int length)
{
    public const double LowestHertz = 56;
    public const int MostPeaks = 96;

    const int Size = 8192;
    const double BinHertz = (double)Listener.Rate / Size;
    const int Bins = (int)(5600 / BinHertz);

    readonly WindowedFft fft = new(length, Size);
    readonly float[] level = new float[Bins];
    readonly float[] earlier = new float[Bins];
    readonly float[] sorted = new float[Bins];
    readonly List<Peak> peaks = new(MostPeaks);

    /// <summary>From now on, what sounds in these samples counts for little: hum, and strings that ring on.</summary>
    public void Disregard(ReadOnlySpan<float> samples) => Measure(samples, earlier);

    /// <summary>Lowest first; valid until the next call.</summary>
    public ReadOnlySpan<Peak> Find(ReadOnlySpan<float> samples)
    {
        const int Band = 160;
        const float AboveNoise = 4.5f;
        const float BelowStrongest = 0.004f;
        const float LeastNovelty = 0.1f;

        var strongest = Measure(samples, level);
        peaks.Clear();
        var lobe = 3 * Size / length;
        var noise = 0f;
        var first = (int)(LowestHertz / BinHertz);
        for (var bin = first; bin < Bins - 2 * lobe && peaks.Count < MostPeaks; bin++)
        {
            if ((bin - first) % (Band / 4) == 0)
                noise = LowerThird(Math.Clamp(bin - Band / 3, 0, Bins - Band), Band);
            if (level[bin] < Math.Max(AboveNoise * noise, BelowStrongest * strongest) || !IsPeak(bin, lobe))
                continue;
            var offset = Dsp.PeakOffset(Math.Log(level[bin - 1]), Math.Log(level[bin]), Math.Log(level[bin + 1]));
            var novelty = Math.Max(LeastNovelty, 1 - earlier[bin] / level[bin]);
            var weight = Math.Sqrt(novelty * (level[bin] - 0.5 * AboveNoise * noise));
            peaks.Add(new Peak((bin + offset) * BinHertz, level[bin], weight, novelty * level[bin] * level[bin]));
        }
        return CollectionsMarshal.AsSpan(peaks);
    }

    float Measure(ReadOnlySpan<float> samples, float[] levels)
    {
        var spectrum = fft.Of(samples);
        var strongest = 0f;
        for (var bin = 0; bin < Bins; bin++)
            strongest = Math.Max(strongest, levels[bin] = MathF.Sqrt((float)Dsp.Power(spectrum[bin])) + 1e-12f);
        return strongest;
    }

    float LowerThird(int first, int count)
    {
        var band = sorted.AsSpan(0, count);
        level.AsSpan(first, count).CopyTo(band);
        band.Sort();
        return band[count / 3];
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
