using System.Numerics;

namespace Vesk.Hearing;

/// <summary>A string as a sum of decaying partials, with stiffness, a body and the noise of the pick.</summary>
/// <param name="PickPlace">Where it is struck, as a share of its length.</param>
/// <param name="Darkness">The power of the partial's number by which amplitudes fall.</param>
/// <param name="RingSeconds">How long the open A string takes to fall by 60 dB.</param>
/// <param name="Damping">How much faster each higher partial dies.</param>
/// <param name="Body">Resonances: hertz and gain.</param>
public sealed record PluckedString(
    double PickPlace, double Darkness, double RingSeconds, double Damping, double Stiffness, double PickNoise,
    (double Hertz, double Gain)[] Body)
{
    const int MostPartials = 36;
    const double HighestHertz = 10500;

    public double RiseSeconds { get; init; } = 0.001;

    /// <summary>By what share the string's two planes of motion differ in pitch, which makes it beat.</summary>
    public double Split { get; init; } = 0.0002;

    /// <summary>One note with peak 1; velocity, from 0 to 1, makes it brighter.</summary>
    public float[] Render(double midi, double seconds, double velocity, int sampleRate, Random random)
    {
        var samples = new float[Math.Max(1, (int)(seconds * sampleRate))];
        var pitch = Pitch.ToHertz(midi);
        var darkness = Darkness + 0.7 * (1 - velocity);
        var decay = Math.Log(1000) / (RingSeconds * Math.Pow(110 / pitch, 0.45));
        for (var partial = 1; partial <= MostPartials; partial++)
        {
            var hertz = pitch * partial * Math.Sqrt((1 + Stiffness * partial * partial) / (1 + Stiffness));
            if (hertz > HighestHertz)
                break;
            var amplitude = Math.Abs(Math.Sin(Math.PI * partial * PickPlace)) * Math.Pow(partial, -darkness);
            foreach (var (centre, gain) in Body)
                amplitude *= 1 + gain / (1 + Math.Pow((hertz - centre) / (0.18 * centre), 2));
            var rate = decay * (1 + Damping * partial + Math.Pow(hertz / 4000, 2));
            var start = Complex.FromPolarCoordinates(amplitude, Math.Tau * random.NextDouble());
            AddMode(samples, start, new Complex(-rate, Math.Tau * hertz) / sampleRate);
            AddMode(samples, 0.6 * start, new Complex(-0.3 * rate, Math.Tau * hertz * (1 + Split)) / sampleRate);
        }
        Shape(samples, velocity, sampleRate, random);
        return samples;
    }

    static void AddMode(float[] samples, Complex value, Complex exponent)
    {
        // A damped sine follows from its last two values.
        var turn = Complex.Exp(exponent);
        double now = value.Imaginary, next = (value * turn).Imaginary, near = 2 * turn.Real, far = Dsp.Power(turn);
        var audible = (int)Math.Min(samples.Length, Math.Log((value.Magnitude + 1e-9) / 1e-5) / -exponent.Real);
        for (var i = 0; i < audible; i++)
        {
            samples[i] += (float)now;
            (now, next) = (next, near * next - far * now);
        }
    }

    void Shape(float[] samples, double velocity, int sampleRate, Random random)
    {
        var peak = 1e-9f;
        foreach (var sample in samples)
            peak = Math.Max(peak, Math.Abs(sample));
        for (var i = 0; i < samples.Length; i++)
        {
            samples[i] /= peak;
            var time = (double)i / sampleRate;
            if (time < 0.03)
            {
                samples[i] = (float)(samples[i] * (1 - Math.Exp(-time / RiseSeconds))
                    + PickNoise * velocity * (random.NextDouble() - 0.5) * Math.Exp(-time / 0.003));
            }
        }
    }
}
