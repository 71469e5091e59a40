namespace Vesk.Hearing;

/// <summary>The spectrum of what sounded before a note, such as hum and ringing strings, and what a peak adds to it.</summary>
/// <param name="size">That of the transform.</param>
sealed class Background(int size, int bins)
{
    // What a partial that rings on may have become, against what it was.
    const double Fading = 0.4;
    const double Swelling = 1.1;

    readonly float[] levels = new float[bins];
    readonly float[] real = new float[bins];
    readonly float[] imaginary = new float[bins];

    public float Strongest { get; private set; }

    public float this[int bin] => levels[bin];

    public void Keep(Fft spectrum)
    {
        spectrum.Re.AsSpan(0, bins).CopyTo(real);
        spectrum.Im.AsSpan(0, bins).CopyTo(imaginary);
        Strongest = Dsp.Magnitudes(real, imaginary, levels);
    }

    /// <summary>The amplitude by which a peak is louder; never none, for a string may be struck again more softly.</summary>
    public double Excess(int bin, double amplitude)
    {
        const double LeastShare = 0.1;

        return Math.Max(LeastShare * amplitude, amplitude - Swelling * levels[bin]);
    }

    /// <summary>
    /// The amplitude by which a peak differs from a partial that has simply rung on. The phase gives away what the level hides:
    /// a string that is struck again, and a soft note on the partials of a loud one.
    /// </summary>
    /// <param name="top">The place of the peak, in bins.</param>
    /// <param name="lag">The samples by which its stretch is later.</param>
    /// <param name="lobe">The bins within which two tones make one peak.</param>
    /// <param name="clipping">From 0 to 1. A note that is clipped presses down whatever else sounds.</param>
    public double Change(Fft spectrum, double top, double amplitude, int lag, int lobe, double clipping)
    {
        const double LeastShare = 0.008;
        const double DriftASecond = 0.6;

        // A string goes flat as it fades, so it has turned at the mean of its two pitches.
        var bin = (int)Math.Round(top);
        var expected = Math.Atan2(imaginary[bin], real[bin]) + Math.Tau * (TopNear(bin, lobe) + top) / 2 * lag / size;
        var surprise = Math.Abs(Math.IEEERemainder(Math.Atan2(spectrum.Im[bin], spectrum.Re[bin]) - expected, Math.Tau));
        var (across, along) = Math.SinCos(Math.Max(0, surprise - DriftASecond * lag / Listener.Rate));
        var rungOn = Math.Clamp(along * amplitude, (1 - clipping) * Fading * levels[bin], Swelling * levels[bin]);
        return Math.Clamp(double.Hypot(along * amplitude - rungOn, across * amplitude), LeastShare * amplitude, amplitude);
    }

    double TopNear(int bin, int lobe)
    {
        var top = bin;
        while (Math.Abs(top - bin) <= lobe && Math.Max(levels[top - 1], levels[top + 1]) > levels[top])
            top += levels[top + 1] > levels[top - 1] ? 1 : -1;
        return top + Dsp.PeakOffset(Math.Log(levels[top - 1]), Math.Log(levels[top]), Math.Log(levels[top + 1]));
    }
}
