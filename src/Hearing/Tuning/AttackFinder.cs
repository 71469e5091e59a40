namespace Vesk.Hearing;

/// <summary>Compares short spectra, one for each call, to tell when a string is struck, even softly under others.</summary>
sealed class AttackFinder
{
    public const int Length = 1024;

    const int Bins = 256;
    const int FirstBin = 3;
    const int Kept = 6;
    const float Rise = 2.5f;
    const double LeastRisenShare = 0.02;
    const double Silence = 1e-6;
    const double BinHertz = (double)Listener.Rate / Length;

    readonly WindowedFft fft = new(Length, Length);
    readonly float[][] spectra = [.. Enumerable.Range(0, Kept).Select(_ => new float[Bins])];
    long count;

    public bool IsAttack(ReadOnlySpan<float> samples)
    {
        var (re, im) = fft.PartsOf(samples);
        var now = spectra[++count % Kept];
        Dsp.Magnitudes(re, im, now);
        double risen = 0, all = 0;
        for (var bin = FirstBin; bin < Bins; bin++)
        {
            // The spectrum just before overlaps this one too much to be told from it.
            var before = 0f;
            for (var age = 2; age < Kept; age++)
                before = Math.Max(before, spectra[(count + Kept - age) % Kept][bin]);
            risen += Math.Max(0, now[bin] - Rise * before);
            all += now[bin];
        }
        return risen > LeastRisenShare * all + Silence;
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
