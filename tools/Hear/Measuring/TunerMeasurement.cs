namespace Vesk.Hear;

/// <summary>Tunes every sample of some instruments, clean and in a noisy room, during the first second after its attack.</summary>
/// <remarks>Nobody knows a real string's pitch to a cent, so each is also played 17 cents higher and the difference measured.</remarks>
static class TunerMeasurement
{
    const double Shift = 17;
    const double Attack = 0.2;

    public static void Print(List<Instrument> instruments, bool listErrors)
    {
        Console.WriteLine("\ntuner   readings  no pitch  wrong note  cents off: median / 95 %");
        foreach (var noisy in (bool[])[false, true])
        {
            var (readings, silent, wrong, errors) = (0, 0, 0, new List<double>());
            foreach (var instrument in instruments.Where(instrument => instrument.Family == Family.Guitar))
                foreach (var sample in instrument.Samples.Where(sample => sample.Midi is >= 35 and <= 86))
                {
                    var (plain, shifted) = (Read(sample, 0, noisy), Read(sample, Shift, noisy));
                    var strays = plain.Where(midi => midi > 0 && Math.Abs(midi - sample.Midi) > 0.5).ToArray();
                    (readings, silent, wrong) = (readings + plain.Length, silent + plain.Count(midi => midi == 0), wrong + strays.Length);
                    errors.AddRange(plain.Zip(shifted, (low, high) => Math.Abs(100 * (high - low) - Shift)).Where(cents => cents < 50));
                    if (listErrors && (strays.Length > 0 || plain.Contains(0)))
                        Console.WriteLine($"    {instrument.Name} {sample.Midi:0.0}: {string.Join(' ', plain.Select(midi => $"{midi:0}"))}");
                }
            Console.WriteLine($"{(noisy ? "noisy" : "clean"),-6}{readings,10}{silent,10}{wrong,12}{JudgeMeasurement.Spread(errors, "0.00"),21}");
        }
    }

    static float[] Read(Instrument.Sample sample, double cents, bool noisy)
    {
        var random = new Random((int)sample.Midi);
        var sound = new float[(int)((Attack + 1.1) * Listener.Rate)];
        var stroke = new Stroke(Attack, 0, 2, 0.3) { Cents = 100 * sample.Midi + cents };
        new Instrument("", Family.Guitar, [sample]).Play(sound, stroke, random);
        if (noisy)
        {
            sound = Acoustics.InRoom(sound, random.Gain(-24, -12), random);
            Acoustics.Mix(sound, Acoustics.Hiss(sound.Length, random), 0.03f * Dsp.Rms(sound));
        }
        var end = Attack + Math.Min(1, (double)sample.Values.Length / Listener.Rate - 0.2);
        var readings = Offline.Tune(new Sound(sound, 1, Listener.Rate));
        return [.. readings.Where(one => one.Seconds > Attack + 0.07 && one.Seconds < end).Select(one => one.Reading.Midi)];
    }
}
