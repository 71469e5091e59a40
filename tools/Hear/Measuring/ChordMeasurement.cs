namespace Vesk.Hear;

/// <summary>
/// Plays chords once to the chord reader, and counts how often it reports all strings for a quarter of a second.
/// </summary>
static class ChordMeasurement
{
    const int Chords = 192;
    const int LeastReadings = 9;

    public static void Print(List<Instrument> instruments, bool listErrors)
    {
        Console.WriteLine("\nchord reader              all strings heard");
        (string Name, double Spacing, int Slip)[] kinds =
            [("strummed", 0.012, 0), ("picked", 0.15, 0), ("a finger a fret high", 0.012, 1), ("a fret low", 0.012, -1)];
        var fretted = instruments.FindAll(instrument => instrument.Family != Family.Piano);
        foreach (var (name, spacing, slip) in kinds)
        {
            var trials = Enumerable.Range(0, Chords).AsParallel().AsOrdered()
                .Select(seed => Try(fretted[seed % fretted.Count], spacing, slip, new Random(seed))).ToArray();
            foreach (var trial in trials.Where(trial => listErrors && trial.IsComplete != (slip == 0)))
                Console.WriteLine($"    {trial.Description}");
            Console.WriteLine($"{name,-26}{trials.Count(trial => trial.IsComplete),14}/{Chords}");
        }
    }

    static (bool IsComplete, string Description) Try(Instrument instrument, double spacing, int slip, Random random)
    {
        int[] asked = [.. new Composer(instrument.Family, random).Chord().Select(note => note.Midi)];
        var played = asked.ToArray();
        played[random.Next(played.Length)] += slip;
        return (IsComplete(asked, Record(instrument, played, spacing, random)),
            $"{instrument.Name}: {string.Join(' ', asked)} played as {string.Join(' ', played)}");
    }

    static Sound Record(Instrument instrument, int[] pitches, double spacing, Random random) => instrument.Record(
        [.. pitches.Select((midi, index) => new Stroke(0.3 + index * spacing, midi, 2, 0.2 * random.Gain(-5, 0)))], 2, random);

    static bool IsComplete(int[] asked, Sound recording)
    {
        var room = new SteppedRoom();
        var fullReadings = 0;
        room.Engine.ChordRead += reading => fullReadings += reading.Count == asked.Length ? 1 : 0;
        room.Engine.ListenForChord(asked);
        room.Play(recording);
        room.Advance(recording.Duration);
        room.Engine.Dispatch();
        return fullReadings >= LeastReadings;
    }
}
