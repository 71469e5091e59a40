namespace Vesk.Hear;

/// <summary>
/// Plays chords once to the chord reader, and counts how often it reports all strings for a quarter of a second.
/// </summary>
static class ChordMeasurement
{
    const int Chords = 48;
    const int LeastReadings = 9;

    public static void Print(List<Instrument> instruments, bool listErrors)
    {
        Console.WriteLine("\nchord reader              all strings heard");
        (string Name, double Spacing, int Slip)[] kinds =
            [("strummed", 0.012, 0), ("picked", 0.15, 0), ("a finger a fret off", 0.012, 1)];
        var fretted = instruments.FindAll(instrument => instrument.Family != Family.Piano);
        foreach (var (name, spacing, slip) in kinds)
        {
            var complete = 0;
            for (var seed = 0; seed < Chords; seed++)
            {
                var (instrument, random) = (fretted[seed % fretted.Count], new Random(seed));
                int[] asked = [.. new Composer(instrument.Family, random).Chord().Select(note => note.Midi)];
                var played = asked.ToArray();
                played[random.Next(played.Length)] += slip;
                var isComplete = IsComplete(asked, Record(instrument, played, spacing, random));
                complete += isComplete ? 1 : 0;
                if (listErrors && isComplete != (slip == 0))
                    Console.WriteLine($"    {instrument.Name}: {string.Join(' ', asked)} played as {string.Join(' ', played)}");
            }
            Console.WriteLine($"{name,-26}{complete,14}/{Chords}");
        }
    }

    static Sound Record(Instrument instrument, int[] pitches, double spacing, Random random)
    {
        var sound = new float[2 * Listener.Rate];
        foreach (var (index, midi) in pitches.Index())
            instrument.Play(sound, new Stroke(0.3 + index * spacing, midi, 2, 0.2 * random.Gain(-5, 0)), random);
        sound = Acoustics.InRoom(sound, random.Gain(-24, -8), random);
        Acoustics.Mix(sound, Acoustics.Hiss(sound.Length, random), 0.01f * Dsp.Rms(sound));
        return new Sound(sound, 1, Listener.Rate);
    }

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
