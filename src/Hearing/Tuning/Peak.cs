namespace Vesk.Hearing;

/// <summary>One partial of whatever sounds.</summary>
/// <param name="Noise">The level of the noise around it.</param>
/// <param name="Earlier">Its amplitude in the sound that is to be disregarded.</param>
/// <param name="Fresh">The part of its amplitude that comes neither from that sound nor from clipping.</param>
/// <param name="Genuine">The share of its amplitude that clipping cannot have made.</param>
/// <param name="Width">The hertz within which other tones blend with it, which a longer stretch makes fewer.</param>
readonly record struct Peak(
    double Hertz, double Amplitude, double Noise, double Earlier, double Fresh, double Genuine, double Width)
{
    const double Doubtful = 4;
    const double Compression = 0.4;

    /// <summary>How much it says about the pitch: soft partials say a lot, unless noise or clipping may have made them.</summary>
    public double Weight { get; } = Dsp.Square(Genuine) * Math.Pow(Fresh * (1 - Doubtful * Noise / Amplitude), Compression);

    /// <summary>How far its fresh part stands out. The thump of a body is loud, but so is the noise around it.</summary>
    public double Prominence => Fresh / Noise;

    /// <summary>The hertz by which it may lie beside its place in a series.</summary>
    /// <param name="loudest">The amplitude of the strongest peak.</param>
    public double Blur(double loudest)
    {
        const double Unevenness = 0.0003;

        // The shares of its width by which the body pulls it, and noise or distortion as loud as itself.
        const double ByBody = 0.03;
        const double ByNoise = 2.5;
        const double ByDistortion = 0.004;

        var others = ByNoise * Noise + ByDistortion * loudest + Math.Min(Earlier, Amplitude / 2);
        return Unevenness * Hertz + Width * (ByBody + others / Amplitude);
    }
}
