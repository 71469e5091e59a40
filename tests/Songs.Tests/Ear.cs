using System.Numerics;
using Vesk.Hearing;

namespace Vesk.Songs.Tests;

/// <summary>Measures the pitch of rendered sound.</summary>
static class Ear
{
    const int Window = Synth.Rate / 2;

    /// <summary>To the cent, the strongest pitch within three semitones of <paramref name="near"/>.</summary>
    public static double PitchAt(float[] samples, double seconds, double near) =>
        Enumerable.Range(-300, 601).Select(cents => near + cents / 100.0)
            .MaxBy(pitch => Strength(samples.AsSpan(Mixer.Frames(seconds), Window), Pitch.ToHertz(pitch)));

    static double Strength(ReadOnlySpan<float> samples, double hertz)
    {
        var sum = Complex.Zero;
        var phase = Complex.One;
        var turn = Complex.FromPolarCoordinates(1, Math.Tau * hertz / Synth.Rate);
        for (var frame = 0; frame < samples.Length; frame++, phase *= turn)
            sum += samples[frame] * (double)frame * (samples.Length - frame) * phase;
        return sum.Magnitude;
    }
}
