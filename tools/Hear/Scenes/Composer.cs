/*
 * Invents an exercise: key, beat, start and capo are drawn once per Composer, then Compose moves a
 * clock on from the start, adding melody notes, strums or picked chords until the time is up.
 * Guitar and ukulele chords come from fret shapes, piano chords from steps of the scale, with the
 * pitch itself as string number. Learner turns to the same Composer for the chords it plays by
 * mistake. All draws share one Random, so reordering them, even the property initializers, changes
 * what a seed yields.
 */
namespace Vesk.Hear;

enum Style
{
    Melody,
    /// <summary>
    /// Takes its note lengths in fixed seconds, where the other styles count in beats.
    /// </summary>
    Fast,
    Picked,
    Strummed,

    /// <summary>A melody with many hammer-ons, pull-offs, slides and bends.</summary>
    Legato,
    /// <summary>
    /// Chosen anew for each melody note or chord: half Melody, a quarter each Picked and Strummed.
    /// </summary>
    Mixed,
}

/// <summary>A note or chord of an exercise, with the string that each pitch is played on.</summary>
sealed record Written(double Time, (int String, int Midi)[] Notes, double Duration)
{
    /// <summary>
    /// Two strings of a chord may sound the same pitch, which is listed once.
    /// </summary>
    public int[] Pitches => [.. Notes.Select(note => note.Midi).Distinct()];
}

/// <summary>Makes up an exercise as a learner might be given it.</summary>
sealed class Composer(Family family, Random random)
{
    public static readonly int[] Scale = [0, 2, 4, 5, 7, 9, 11];

    /// <summary>
    /// One character for each string, in the order of the tuning field: a fret from 0 to 9, or x
    /// for a string that isn't played. The space that ends the first literal keeps two shapes from
    /// merging into one.
    /// </summary>
    static readonly string[] GuitarShapes =
        ("x32010 320003 xx0232 x02220 022100 022000 x02210 xx0231 133211 x24432 x21202 320001 xx3210 022xxx x022xx 133xxx x133xx "
        + "xxx010 xxx003 xxx232 xxx220 xxx100 xxx000 xx2210 xx0212 x02010 x02020 020100 x32000 x3x0xx 0xxx0x xx0xx2").Split();

    static readonly string[] UkuleleShapes = "0003 2010 0232 2000 2220 0432 2100 2210 0212 0000 1202 0001 3211 0100".Split();

    (int String, int Midi)[][] Shapes =>
    [
        .. from shape in family == Family.Guitar ? GuitarShapes : UkuleleShapes
           select shape.Index().Where(fret => fret.Item != 'x')
               .Select(fret => (fret.Index, tuning[fret.Index] + fret.Item - '0' + Capo)).ToArray(),
    ];

    /// <summary>
    /// Turned round so that the first character of a shape falls on index 0. A piano gets the
    /// ukulele's strings here, but StringOf and Chord don't use them for its result.
    /// </summary>
    readonly int[] tuning =
        [.. (family == Family.Guitar ? OpenStrings.Guitar : OpenStrings.Ukulele).Reverse()];

    public int Key { get; } = random.Next(12);

    /// <summary>
    /// Seconds, so 0.32 is about 188 beats a minute and 0.8 is 75.
    /// </summary>
    public double Beat { get; } = random.Between(0.32, 0.8);

    public double Start { get; } = random.Between(0.3, 2);

    public (int String, int Midi)[] Strings => [.. tuning.Index()];

    /// <summary>The fret at which a capo lies that all chords are played with; 0 without one.</summary>
    public int Capo { get; } = random.Sometimes(0.3) ? random.Next(1, 6) : 0;

    public List<Written> Compose(Style style, double seconds)
    {
        var scale = ScaleNotes();
        var notes = new List<Written>();
        var time = Start;
        var degree = random.Next(scale.Length);
        // The length moves the clock, the ringing only sets the duration, so picked notes overlap:
        // one may follow after 0.16 s while the last rings for 1.5 s.
        void Add((int, int)[] chord, double length, double ringing)
        {
            notes.Add(new Written(time, chord, ringing));
            time += length;
        }

        while (time < seconds)
        {
            var now = style == Style.Mixed ? random.OneOf(Style.Melody, Style.Melody, Style.Picked, Style.Strummed) : style;
            if (now is Style.Melody or Style.Fast or Style.Legato)
            {
                degree += random.OneOf(0, 0, 0, -1, -1, 1, 1, -2, 2, -3, 3, -4, 4, -7, 7);
                // A step off either end of the scale lands on a random degree instead.
                degree = degree >= 0 && degree < scale.Length ? degree : random.Next(scale.Length);
                // A semitone up is mostly a note outside the key, but from E to F in C major it is
                // the next degree.
                var midi = scale[degree] + (random.Sometimes(0.08) ? 1 : 0);
                var length = now == Style.Fast ? random.OneOf(0.13, 0.16, 0.2, 0.25) : Beat * random.OneOf(0.5, 1, 1, 2);
                Add([(StringOf(midi), midi)], length, length * random.Between(0.6, 1));
            }
            else if (now == Style.Strummed)
            {
                var chord = Chord();
                for (var strum = random.Next(1, 5); strum > 0; strum--)
                {
                    var length = Beat * random.OneOf(0.5, 1, 1, 2);
                    Add(chord, length, 0.9 * length);
                }
            }
            else
            {
                var length = Beat * random.OneOf(0.5, 0.5, 1);
                foreach (var note in random.Sometimes(0.4) ? Chord().OrderBy(_ => random.Next()).ToArray() : Chord())
                    Add([note], length, 1.5);
            }
        }
        // One pass adds a whole chord or several strums, which can run past the end, so the late
        // ones are dropped here.
        return notes.FindAll(note => note.Time < seconds);
    }

    public (int String, int Midi)[] Chord()
    {
        if (family == Family.Piano)
        {
            var scale = ScaleNotes();
            // The widest chord reaches 9 degrees up. With 28 scale notes the root is at most 18,
            // and 18 + 9 = 27 is the last index.
            var root = random.Next(scale.Length - 9);
            var degrees = random.OneOf<int[]>([0, 2, 4], [0, 2, 4], [0, 2, 5], [0, 2, 4, 7], [0, 9], [0, 7], [0, 4, 9]);
            return [.. degrees.Select(degree => (scale[root + degree], scale[root + degree]))];
        }
        return random.OneOf(Shapes);
    }

    /// <summary>The chords of the same strings that differ in the notes of one or two.</summary>
    public (int String, int Midi)[][] ChordsLike((int String, int Midi)[] chord) =>
    [
        .. from other in Shapes
           where other.Length == chord.Length && other.Zip(chord).All(pair => pair.First.String == pair.Second.String)
           where other.Except(chord).Count() is 1 or 2 && other.Any(note => chord.All(asked => asked.Midi != note.Midi))
           select other,
    ];

    /// <summary>The same strings without a finger on them.</summary>
    public (int String, int Midi)[] Lift((int String, int Midi)[] chord) =>
        [.. chord.Select(note => (note.String, tuning[note.String] + Capo))];

    /// <summary>A chord with the open strings beside it, which a hand that strums wide hits as well.</summary>
    public (int String, int Midi)[] Widen((int String, int Midi)[] chord) =>
        [.. tuning.Select((midi, line) => Array.Find(chord, note => note.String == line) is (_, > 0) own ? own : (line, midi + Capo))];

    public (int String, int Midi) Note()
    {
        var midi = random.OneOf(ScaleNotes());
        return (StringOf(midi), midi);
    }

    /// <summary>Mostly the string with the lowest fret; on a piano every key has its own.</summary>
    public int StringOf(int midi)
    {
        // A pitch below every open string falls back to string 0.
        var able = Enumerable.Range(0, tuning.Length).Where(index => tuning[index] <= midi).DefaultIfEmpty().ToArray();
        return family == Family.Piano ? midi : random.Sometimes(0.8) ? able.MaxBy(index => tuning[index]) : random.OneOf(able);
    }

    int[] ScaleNotes()
    {
        var (lowest, highest) = family switch { Family.Guitar => (40, 84), Family.Ukulele => (60, 86), _ => (40, 88) };
        // The lowest pitch is above any Key, so the remainder can't be negative. In key 2, pitch
        // 42 gives 40 % 12 = 4, which is in the scale.
        return [.. Enumerable.Range(lowest, highest - lowest + 1).Where(midi => Scale.Contains((midi - Key) % 12))];
    }
}
