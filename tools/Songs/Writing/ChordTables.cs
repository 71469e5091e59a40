namespace Vesk.Songs;

/// <summary>The tables in which server and app look up the shapes, fingers and names of an instrument's chords.</summary>
public sealed class ChordTables(ChordBook book)
{
    const int TrainerFrets = 5;
    static readonly string[] Roots = [.. "CDEFGAB".SelectMany(letter => new[] { $"{letter}", $"{letter}#", $"{letter}b" })];

    /// <summary>Suffixes as the reader puts them together, and as musicians write them.</summary>
    static readonly (string Built, string Usual)[] Suffixes = [("79", "9"), ("711", "11"), ("m7-5", "m7b5"), ("maj6", "6")];

    readonly StringInstrument instrument = book.Instrument;

    int Strings => instrument.Open.Length;

    /// <summary>The library that the server hands out.</summary>
    public IEnumerable<object> Rules => book.All.Select(shape => new
    {
        chordName = shape.Chord.Name,
        instrumentName = instrument.Name,
        chordFretPair = Key(shape),
        chordFingerPair = string.Join(',', shape.Stops.Reverse().Where(stop => stop.Finger > 0)
            .Select(stop => $"{stop.String}-{stop.Finger}")),
    });

    public IEnumerable<object> NamesByShape =>
        book.All.Select(shape => new { stringFret = Key(shape), chordName = shape.Chord.Name });

    public static IEnumerable<object> Replacements =>
        from root in Roots
        from suffix in Suffixes.Concat(SharpBasses)
        select new { ChordName = root + suffix.Built, ChordNameReplace = root + suffix.Usual };

    static IEnumerable<(string Built, string Usual)> SharpBasses =>
        from quality in new[] { "", "m", "7" }
        from bass in "CDFGA"
        select ($"{quality}/#{bass}", $"{quality}/{bass}#");

    /// <summary>The chords of the chord trainer, whose board shows the first five frets.</summary>
    public IEnumerable<(string Name, ChordShape Shape)> TrainerChords =>
        book.All.Where(shape => shape.HighestFret <= TrainerFrets).Select(shape => (TrainerName(shape), shape));

    public object TrainerShapes => new
    {
        BaseMidi = instrument.Open.Reverse(),
        Chords = TrainerChords.Select(chord => chord.Shape).Select(shape => new
        {
            name = TrainerName(shape),
            title = shape.Chord.Name,
            frets = FromLowest(shape, stop => stop.Fret, -1),

            // The app's colours begin with the index finger at 0.
            fingers = FromLowest(shape, stop => Math.Max(0, stop.Finger - 1), 0),
            barre = Barre(shape),
        }),
    };

    /// <summary>Where the trainer looks for a chord's example: "img" is the picture, "audio" the sound.</summary>
    public string TrainerFile(string kind, string chord) =>
        $"content/{instrument.Name}/chordtrainerpanel/example.archive/{kind}_{chord.Replace("#", "Sharp")}";

    /// <summary>The full barre of a chord that also has an easier shape needs a name of its own.</summary>
    string TrainerName(ChordShape shape) => shape.Chord.Name + (Key(book.Find(shape.Chord)!) == Key(shape) ? "" : "_barre");

    string Key(ChordShape shape) =>
        string.Join(',', FromLowest(shape, stop => stop.Fret, -1).Reverse().Select((fret, index) => $"{index + 1}_{fret}"));

    int[] FromLowest(ChordShape shape, Func<Stop, int> value, int whenMuted) =>
        [.. Enumerable.Range(0, Strings).Select(index => shape.On(Strings - index) is [var stop] ? value(stop) : whenMuted)];

    /// <summary>The trainer counts a barre's end from the lowest string, and on the ukulele its start from the top row.</summary>
    object? Barre(ChordShape shape) => shape.Stops.Where(stop => stop.Finger == 1).ToArray() is [var lowest, .., var highest]
        ? new
        {
            fret = lowest.Fret,
            startString = instrument.IsUkulele ? highest.String : Strings + 1 - highest.String,
            endString = Strings - (lowest.String - highest.String),
        }
        : null;
}
