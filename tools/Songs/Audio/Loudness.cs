/*
 * Measures loudness in steps of a tenth of a second. AddWeightedPower filters each channel and
 * adds its mean square to the shared powers; Of then averages these over blocks of four steps,
 * each block starting one step after the last, and drops quiet blocks in two rounds.
 */
namespace Vesk.Songs;

/// <summary>Gated loudness after ITU-R BS.1770, of channels at 48 kHz.</summary>
public static class Loudness
{
    public const double Silence = -70;
    const int Step = Synth.Rate / 10;
    const int StepsInBlock = 4;

    /// <summary>Keeps the filters' states out of the denormal range, where silence takes many times as long as sound.</summary>
    const double Offset = 1e-20;

    /// <summary>In LUFS.</summary>
    public static double Of(params float[][] channels)
    {
        // The first channel sets the length, and the others must be at least as long. An
        // unfinished last step is dropped, and fewer than four steps give Silence.
        var powers = new double[channels[0].Length / Step];
        foreach (var channel in channels)
            AddWeightedPower(channel, powers);

        var audible = Enumerable.Range(0, Math.Max(0, powers.Length - StepsInBlock + 1))
            .Select(first => powers.Skip(first).Take(StepsInBlock).Average()).Where(power => Lufs(power) > Silence).ToList();
        if (audible.Count == 0)
            return Silence;
        // A tenth of the power is 10 dB less. Blocks of power 1 and 0.01 average 0.505, so the
        // gate of 0.0505 drops the second.
        var gate = audible.Average() / 10;
        return Lufs(audible.Where(power => power > gate).Average());
    }

    public static float Gain(double decibels) => (float)Math.Pow(10, decibels / 20);

    static double Lufs(double power) => -0.691 + 10 * Math.Log10(power);

    /// <summary>The standard's shelf and high-pass, with its coefficients.</summary>
    static void AddWeightedPower(float[] samples, double[] powers)
    {
        // Kept from step to step, so the filters run on without a break.
        double shelf1 = 0, shelf2 = 0, pass1 = 0, pass2 = 0;
        for (var step = 0; step < powers.Length; step++)
        {
            var sum = 0.0;
            foreach (var sample in samples.AsSpan(step * Step, Step))
            {
                var shelf = sample + Offset - 0.73248077421585 * shelf2 + 1.69065929318241 * shelf1;
                var shelved = 1.53512485958697 * shelf - 2.69169618940638 * shelf1 + 1.19839281085285 * shelf2;
                var pass = shelved - 0.99007225036621 * pass2 + 1.99004745483398 * pass1;
                var weighted = pass - 2 * pass1 + pass2;
                // Oldest first, or both would hold the newest value.
                shelf2 = shelf1;
                shelf1 = shelf;
                pass2 = pass1;
                pass1 = pass;
                sum += weighted * weighted;
            }
            powers[step] += sum / Step;
        }
    }
}
