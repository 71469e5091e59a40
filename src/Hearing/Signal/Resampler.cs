/*
 * The constructor tabulates low-pass kernels for a fixed step, and Apply slides them along a whole
 * signal, blending the two whose phases lie nearest. Each call starts afresh with silence around
 * its input, so pieces converted separately would not join seamlessly.
 */
namespace Vesk.Hearing;

/// <summary>Reads a signal at another rate through a windowed sinc; step is input samples per output sample.</summary>
public sealed class Resampler
{
    const int Phases = 256;
    const int ZeroCrossings = 24;

    readonly double step;
    readonly int taps;
    readonly float[] kernels;

    public Resampler(double step)
    {
        this.step = step;
        // Above step 1 the cutoff falls and the kernel widens in proportion: step 2 gives 0.48 and
        // 96 taps, against 0.96 and 48 at step 1.
        var cutoff = 0.96 * Math.Min(1, 1 / step);
        taps = 2 * (int)Math.Ceiling(ZeroCrossings * Math.Max(1, step));
        // The extra row, a shift of one whole sample, is the upper neighbour of phase 255.
        kernels = new float[(Phases + 1) * taps];
        for (var phase = 0; phase <= Phases; phase++)
        {
            for (var tap = 0; tap < taps; tap++)
                kernels[phase * taps + tap] = (float)Dsp.LowPass(tap - (taps / 2 - 1) - (double)phase / Phases, cutoff, taps);
        }
    }

    public float[] Apply(ReadOnlySpan<float> input)
    {
        var padded = new float[input.Length + 2 * taps];
        // This offset puts input sample (int)place under the kernel's centre tap, taps / 2 - 1, so
        // the output isn't delayed.
        input.CopyTo(padded.AsSpan(taps / 2 - 1));
        var output = new float[(int)Math.Round(input.Length / step)];
        for (var i = 0; i < output.Length; i++)
        {
            var place = i * step;
            var around = padded.AsSpan((int)place, taps);
            var phase = (place - (int)place) * Phases;
            var lower = Dsp.Dot(around, kernels.AsSpan((int)phase * taps, taps));
            var upper = Dsp.Dot(around, kernels.AsSpan(((int)phase + 1) * taps, taps));
            output[i] = float.Lerp(lower, upper, (float)(phase - (int)phase));
        }
        return output;
    }
}
