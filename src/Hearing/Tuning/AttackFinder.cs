namespace Vesk.Hearing;

/// <summary>Compares short spectra, one for each call, to tell when a string is struck, even softly under others.</summary>
sealed class AttackFinder
{
    public const int Length = 1024;

    const int Bins = 256;
    const int FirstBin = 3;
    const int Kept = 6;
    const float Audible = 0.003f;
    const float Rise = 2.5f;
    const int LeastRisenBins = 20;
    const double LeastFreshShare = 0.1;
    const double BinHertz = (double)Listener.Rate / Length;

    readonly WindowedFft fft = new(Length, Length);
    readonly float[][] spectra = [.. Enumerable.Range(0, Kept).Select(_ => new float[Bins])];
    long count;

    public bool IsAttack(ReadOnlySpan<float> samples)
    {
        var (re, im) = fft.PartsOf(samples);
        var now = spectra[++count % Kept];
        var floor = Audible * Dsp.Magnitudes(re, im, now) + 1e-7f;
        double fresh = 0, all = 0, risen = 0;
        for (var bin = FirstBin; bin < Bins; bin++)
        {
            // The spectrum just before overlaps this one too much to be told from it.
            var before = 0f;
            for (var age = 2; age < Kept; age++)
                before = Math.Max(before, spectra[(count + Kept - age) % Kept][bin]);
            fresh += Math.Pow(Math.Max(0, now[bin] - before), 2);
            all += now[bin] * now[bin];
            risen += now[bin] > Rise * before + floor ? 1 : 0;
        }
        return fresh > LeastFreshShare * all + 1e-13 || risen > LeastRisenBins;
    }

    /// <summary>The power at the partials of a pitch in the last spectrum.</summary>
    public double PowerOf(double hertz)
    {
        var power = 0.0;
        for (var bin = hertz / BinHertz; bin < Bins - 1; bin += hertz / BinHertz)
            power += Math.Pow(spectra[count % Kept][(int)(bin + 0.5)], 2);
        return power;
    }
}
