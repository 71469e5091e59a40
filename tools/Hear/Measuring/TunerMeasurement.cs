namespace Vesk.Hear;

/// <summary>
/// Tunes every sample of some instruments, clean and in a noisy room, during the first second after its attack.
/// </summary>
/// <remarks>
/// Nobody knows a real string's pitch to a cent, so each is also played 17 cents higher and the difference measured.
/// </remarks>
static class TunerMeasurement
{
    const double Shift = 17;
    const double Attack = 0.2;

    public static void Print(List<Instrument> instruments, bool listErrors)
    {
        Console.WriteLine("\ntuner   readings  no pitch  wrong note  cents off: median / 95 %");
        var notes =
            from instrument in instruments
            from sample in instrument.Samples
            where instrument.Family != Family.Piano && sample.Midi >= (instrument.Family == Family.Ukulele ? 58 : 35)
            where sample.Midi <= 86
            select (instrument.Name, sample);
        PrintRow([.. notes], noisy: false, listErrors);
        PrintRow([.. notes], noisy: true, listErrors);
    }

    static void PrintRow(List<(string Name, Instrument.Sample Sample)> notes, bool noisy, bool listErrors)
    {
        var (readings, silent, wrong, errors) = (0, 0, 0, new List<double>());
        foreach (var (name, sample) in notes)
        {
            var (plain, shifted) = (Read(sample, 0, noisy), Read(sample, Shift, noisy));
            var strays = plain.Count(midi => midi > 0 && Math.Abs(midi - sample.Midi) > 0.5);
            (readings, silent, wrong) = (readings + plain.Length, silent + plain.Count(midi => midi == 0), wrong + strays);
            errors.AddRange(plain.Zip(shifted, (low, high) => Math.Abs(100 * (high - low) - Shift)).Where(cents => cents < 50));
            if (listErrors && (strays > 0 || plain.Contains(0)))
                Console.WriteLine($"    {name} {sample.Midi:0.0}: {string.Join(' ', plain.Select(midi => $"{midi:0}"))}");
        }
        var spread = JudgeMeasurement.Spread(errors, "0.00");
        Console.WriteLine($"{(noisy ? "noisy" : "clean"),-6}{readings,10}{silent,10}{wrong,12}{spread,21}");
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
