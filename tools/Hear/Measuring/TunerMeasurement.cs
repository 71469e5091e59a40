namespace Vesk.Hear;

/// <summary>Tunes every sample of some instruments, well and badly recorded, during the first second after its attack.</summary>
/// <remarks>
/// Nobody knows a real string's pitch to a cent, so each is also played 17 cents higher and the difference measured.
/// </remarks>
static class TunerMeasurement
{
    const double Shift = 17;
    const double Attack = 0.7;

    // A reading that is made partly from what came before the attack may have no pitch yet, but no wrong one.
    const double Settled = 0.07;

    enum Condition
    {
        Clean,
        Noisy,
        Faint,
        Clipped,
        OtherBody,
        AfterAnother,
        AfterOctave,
    }

    public static void Print(List<Instrument> instruments, bool listErrors)
    {
        Console.WriteLine("\ntuner         readings  no pitch  wrong note  cents off: median / 95 %");
        var notes =
            from instrument in instruments
            from sample in instrument.Samples
            where instrument.Family != Family.Piano && sample.Midi >= (instrument.Family == Family.Ukulele ? 58 : 35)
            where sample.Midi <= 86
            select (instrument, sample);
        foreach (var condition in Enum.GetValues<Condition>())
            PrintRow([.. notes], condition, listErrors);
    }

    static void PrintRow(List<(Instrument, Instrument.Sample)> notes, Condition condition, bool listErrors)
    {
        var readings = 0;
        var silent = 0;
        var wrong = 0;
        var errors = new List<double>();
        foreach (var (instrument, sample) in notes)
        {
            var plain = Read(instrument, sample, 0, condition);
            var shifted = Read(instrument, sample, Shift, condition);
            var strays = plain.Count(midi => midi > 0 && Math.Abs(midi - sample.Midi) > 0.5);
            var gaps = plain.Count(midi => midi == 0);
            readings += plain.Length;
            silent += gaps;
            wrong += strays;
            errors.AddRange(plain.Zip(shifted, (low, high) => Math.Abs(100 * (high - low) - Shift))
                .Where((cents, index) => plain[index] > 0 && shifted[index] > 0 && cents < 50));
            if (listErrors && strays + gaps > 0)
                Console.WriteLine($"    {instrument.Name} {sample.Midi:0.0}: {string.Join(' ', plain.Select(Rounded))}");
        }
        Console.WriteLine($"{condition,-12}{readings,10}{silent,10}{wrong,12}{JudgeMeasurement.Spread(errors, "0.00"),26}");
    }

    /// <summary>The pitches read; -1 where the tuner may still be silent, or with the string before.</summary>
    static float[] Read(Instrument instrument, Instrument.Sample sample, double cents, Condition condition)
    {
        var random = new Random((int)sample.Midi + instrument.Name.Length);
        var sound = new float[(int)((Attack + 1.1) * Listener.Rate)];
        var stroke = new Stroke(Attack, 0, 2, 0.3) { Cents = 100 * sample.Midi + cents };
        new Instrument("", Family.Guitar, [sample]).Play(sound, stroke, random);
        var earlier = Math.Max(38, (int)Math.Round(sample.Midi) + random.OneOf(-5, 5, -4, 4));
        if (condition == Condition.AfterOctave)
            earlier = (int)Math.Round(sample.Midi) + (sample.Midi < 52 ? 12 : sample.Midi < 64 ? -12 : -24);
        if (condition >= Condition.AfterAnother)
            instrument.Play(sound, new Stroke(0.02, earlier, 3, 0.3 * random.Gain(-12, -3)), random);

        var end = Attack + Math.Min(1, (double)sample.Values.Length / Listener.Rate - 0.2);
        return
        [
            .. from one in Offline.Tune(new Sound(Spoil(sound, condition, random), 1, Listener.Rate))
               where one.Seconds > Attack && one.Seconds < end
               let midi = one.Reading.Midi
               select one.Seconds < Attack + Settled && (midi == 0 || Math.Abs(midi - earlier) < 0.5) ? -1 : midi,
        ];
    }

    static string Rounded(float midi) => $"{midi:0}";

    static float[] Spoil(float[] sound, Condition condition, Random random)
    {
        if (condition == Condition.OtherBody)
            sound = Acoustics.ThroughBody(sound, random);
        if (condition is Condition.Noisy or Condition.OtherBody)
        {
            sound = Acoustics.InRoom(sound, random.Gain(-24, -12), random);
            Acoustics.Mix(sound, Acoustics.Hiss(sound.Length, random), random.Gain(-32, -20) * Dsp.Rms(sound));
        }
        Acoustics.Digitise(sound, condition switch { Condition.Faint => 0.01f, Condition.Clipped => 12, _ => 1 });
        return sound;
    }
}
