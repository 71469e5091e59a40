namespace Vesk.Songs;

/// <summary>A small warm hall: damped echoes side by side, smeared by all-pass filters.</summary>
public static class Room
{
    const float Feedback = 0.8f;
    const float Damping = 0.35f;
    const float Diffusion = 0.6f;
    const float Wet = 0.22f;
    const float AgainstDenormals = 1e-20f;

    /// <summary>Delays in frames, without common divisors so that the echoes never pile up.</summary>
    static readonly int[] Echoes = [1231, 1367, 1489, 1601, 1723, 1861];
    static readonly int[] Smears = [593, 379, 241];

    /// <summary>Adds the room's answer to one channel; channels differ by their <paramref name="spread"/> in frames.</summary>
    public static void AddTo(float[] channel, float[] sent, int spread)
    {
        var wet = new float[sent.Length];
        foreach (var delay in Echoes)
            AddEcho(sent, wet, new float[delay + spread]);
        foreach (var delay in Smears)
            Smear(wet, new float[delay + spread]);
        Mixer.Add(channel, wet, Wet);
    }

    static void AddEcho(float[] input, float[] output, float[] line)
    {
        var dull = 0f;
        for (int frame = 0, at = 0; frame < input.Length; frame++, at = at + 1 == line.Length ? 0 : at + 1)
        {
            output[frame] += line[at];
            dull = line[at] * (1 - Damping) + dull * Damping;
            line[at] = input[frame] + dull * Feedback + AgainstDenormals;
        }
    }

    static void Smear(float[] samples, float[] line)
    {
        for (int frame = 0, at = 0; frame < samples.Length; frame++, at = at + 1 == line.Length ? 0 : at + 1)
        {
            var fed = samples[frame] + Diffusion * line[at];
            samples[frame] = line[at] - Diffusion * fed;
            line[at] = fed;
        }
    }
}
