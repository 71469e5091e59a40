using System.Numerics;

namespace Vesk.Hearing;

/// <summary>Spectra of a signal, one for each frame, worked out when first asked for and then kept for a while.</summary>
/// <param name="lead">How many samples before its frame a window begins.</param>
/// <param name="bins">How many are kept: a multiple of 16, which fills whole vectors.</param>
sealed class Spectrogram(SampleRing signal, int length, int size, int lead, int bins, double taper = 1)
{
    const int Kept = 64;

    readonly WindowedFft fft = new(length, size, taper);
    readonly Spectrum[] spectra = [.. Enumerable.Range(0, Kept).Select(_ => new Spectrum(bins))];

    public float BinsPerHertz => (float)size / Listener.Rate;

    public int Bins => bins;

    public int Nearest(float hertz) => Math.Min(float.ConvertToIntegerNative<int>(hertz * BinsPerHertz + 0.5f), bins - 1);

    /// <summary>How much further the phase moves between two frames than a frequency's would: -0.5 to 0.5 turns.</summary>
    public float Drift(long from, long to, float hertz)
    {
        var bin = Nearest(hertz);
        var earlier = this[from];
        var later = this[to];
        var re = later.Re[bin] * earlier.Re[bin] + later.Im[bin] * earlier.Im[bin];
        var im = later.Im[bin] * earlier.Re[bin] - later.Re[bin] * earlier.Im[bin];
        var turns = Dsp.Turns(re, im) - hertz * (to - from) * (float)Listener.FrameSeconds;
        return turns - MathF.Round(turns);
    }

    public long Start(long frame) => frame * Listener.Hop - lead;

    public long End(long frame) => Start(frame) + length;

    public Spectrum this[long frame]
    {
        get
        {
            var kept = spectra[frame & (Kept - 1)];
            return kept.Frame == frame ? kept : Fill(kept, frame);
        }
    }

    Spectrum Fill(Spectrum spectrum, long frame)
    {
        spectrum.Frame = frame;
        var (re, im) = fft.PartsOf(signal.Slice(Start(frame), length));
        re.AsSpan(0, bins).CopyTo(spectrum.Re);
        im.AsSpan(0, bins).CopyTo(spectrum.Im);
        var power = Dsp.Lanes(spectrum.Power);
        for (var i = 0; i < power.Length; i++)
            power[i] = Complexes.At((re, im), i * Vector<float>.Count).Power;
        return spectrum;
    }

    public sealed class Spectrum(int bins)
    {
        public long Frame { get; set; } = long.MinValue;

        public float[] Re { get; } = new float[bins];

        public float[] Im { get; } = new float[bins];

        public float[] Power { get; } = new float[bins];

        public Complex this[int bin] => new(Re[bin], Im[bin]);
    }
}
