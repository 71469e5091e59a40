namespace Vesk.Hearing;

/// <summary>Spectra of a signal, one for each frame, worked out when first asked for and then kept for a while.</summary>
/// <param name="lead">How many samples before its frame a window begins.</param>
sealed class Spectrogram(SampleRing signal, int length, int size, int lead, int bins)
{
    const int Kept = 64;

    readonly WindowedFft fft = new(length, size);
    readonly Spectrum[] spectra = [.. Enumerable.Range(0, Kept).Select(_ => new Spectrum(bins))];

    public float BinsPerHertz => (float)size / Listener.Rate;

    public long Start(long frame) => frame * Listener.Hop - lead;

    public long End(long frame) => Start(frame) + length;

    public Spectrum this[long frame]
    {
        get
        {
            var spectrum = spectra[frame & (Kept - 1)];
            if (spectrum.Frame == frame)
                return spectrum;
            spectrum.Frame = frame;
            var values = fft.Of(signal.Slice(Start(frame), length));
            for (var bin = 0; bin < bins; bin++)
            {
                float re = (float)values[bin].Real, im = (float)values[bin].Imaginary;
                (spectrum.Re[bin], spectrum.Im[bin], spectrum.Power[bin]) = (re, im, re * re + im * im);
            }
            return spectrum;
        }
    }

    public sealed class Spectrum(int bins)
    {
        public long Frame { get; set; } = long.MinValue;

        public float[] Re { get; } = new float[bins];

        public float[] Im { get; } = new float[bins];

        public float[] Power { get; } = new float[bins];

        public System.Numerics.Complex this[int bin] => new(Re[bin], Im[bin]);
    }
}
