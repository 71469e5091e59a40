namespace Vesk.Hearing;

/// <summary>One partial of whatever sounds.</summary>
/// <param name="Noise">The level of the noise around it.</param>
/// <param name="Earlier">Its amplitude in the sound that is to be disregarded.</param>
readonly record struct Peak(double Hertz, double Amplitude, double Noise, double Earlier)
{
    const double LeastFreshShare = 0.1;
    const double Swelling = 1.1;
    const double Doubtful = 4;
    const double Compression = 0.5;

    /// <summary>The amplitude that was not there before; never none, for a string may be struck again more softly.</summary>
    public double Fresh { get; } = FreshPart(Amplitude, Earlier);

    /// <summary>How much it says about the pitch: soft partials say a lot, unless they are near the noise.</summary>
    public double Weight { get; } = Math.Pow(FreshPart(Amplitude, Earlier) * (1 - Doubtful * Noise / Amplitude), Compression);

    static double FreshPart(double amplitude, double earlier) =>
        Math.Max(LeastFreshShare * amplitude, amplitude - Swelling * earlier);
}
