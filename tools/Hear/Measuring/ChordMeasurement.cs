using Strings = (int String, int Midi)[];

namespace Vesk.Hear;

/// <summary>
/// Plays chords once to the chord reader, and counts how often it reports all strings for a quarter of a second.
/// </summary>
static class ChordMeasurement
{
    const int Chords = 192;
    const int LeastReadings = 9;

    static readonly (string Name, double Spacing, bool IsRight, Func<Composer, Strings, Random, Strings> Play)[] Kinds =
    [
        ("strummed", 0.012, true, (_, chord, _) => chord),
        ("picked", 0.15, true, (_, chord, _) => chord),
        ("with other strings", 0.012, true, (composer, chord, _) => composer.Widen(chord)),
        ("a finger a fret high", 0.012, false, (_, chord, random) => Change(chord, random, note => (note.String, note.Midi + 1))),
        ("a fret low", 0.012, false, (_, chord, random) => Change(chord, random, note => (note.String, note.Midi - 1))),
        ("a finger lifted", 0.012, false, (composer, chord, random) => Change(chord, random, note => composer.Lift([note])[0])),
        ("all fingers lifted", 0.012, false, (composer, chord, _) => composer.Lift(chord)),
        ("a chord much like it", 0.012, false, (composer, chord, random) => random.OneOf([.. composer.ChordsLike(chord), chord])),
        ("a string forgotten", 0.012, false, (_, chord, random) => [.. chord.Except([random.OneOf(chord)])]),
        ("two strings alone", 0.012, false, (_, chord, _) => chord[..2]),
    ];

    public static void Print(List<Instrument> instruments, string rows, bool listErrors)
    {
        Console.WriteLine("\nchord reader              all strings heard");
        var fretted = instruments.FindAll(instrument => instrument.Family != Family.Piano);
        foreach (var (name, spacing, isRight, play) in Kinds.Where(kind => kind.Name.Contains(rows)))
        {
            var trials = Enumerable.Range(0, Chords).AsParallel().AsOrdered()
                .Select(seed => Try(fretted[seed % fretted.Count], spacing, isRight, play, new Random(seed))).OfType<Result>().ToArray();
            foreach (var trial in trials.Where(trial => listErrors && trial.IsComplete != isRight))
                Console.WriteLine($"    {trial.Description}");
            Console.WriteLine($"{name,-26}{trials.Count(trial => trial.IsComplete),14}/{trials.Length}");
        }
    }

    /// <summary>Null when the mistake leaves the chord as it is.</summary>
    static Result? Try(
        Instrument instrument, double spacing, bool isRight, Func<Composer, Strings, Random, Strings> play, Random random)
    {
        var composer = new Composer(instrument.Family, random);
        var chord = composer.Chord();
        int[] asked = [.. chord.Select(note => note.Midi)], played = [.. play(composer, chord, random).Select(note => note.Midi)];
        if (!isRight && asked.Distinct().Order().SequenceEqual(played.Distinct().Order()))
            return null;
        return new Result(IsComplete(asked, Record(instrument, played, spacing, random)),
            $"{instrument.Name}: {string.Join(' ', asked)} played as {string.Join(' ', played)}");
    }

    static Strings Change(Strings chord, Random random, Func<(int String, int Midi), (int, int)> change)
    {
        var one = random.OneOf(chord);
        return [.. chord.Select(note => note == one ? change(note) : note)];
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

    sealed record Result(bool IsComplete, string Description);
}
