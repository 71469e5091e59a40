namespace Vesk.Songs;

/// <summary>Works out what a guitarist or ukulele player plays in a song.</summary>
public sealed class StringPart(Tune tune, Arrangement arrangement, ChordBook book, bool fullBarre)
{
    public const string Melody = "notes";
    public const string MelodyWithBass = "melbass";
    const string MelodyWithChords = "melchord";

    /// <summary>One sign an eighth: ↓ ↑ strum, x chop, k knock, r roll, B bass string, a digit that string.</summary>
    static readonly Dictionary<string, string> Patterns = new()
    {
        ["roll"] = "r···r···",
        ["strum-s1"] = "↓·······",
        ["strum-s2"] = "↓···↓···",
        ["strum-s4"] = "↓·↓·↓·↓·",
        ["strum-s8"] = "↓·↓↑↓·↓↑",
        ["strum-s6"] = "↓·↓↑·↑↓↑",
        ["strum-sm"] = "↓·x↑↓·x↑",
        ["strum-sk"] = "B·k·↓·k·",
        ["strum-b4"] = "B·↓·B·↓·",
        ["strum-w3"] = "↓·↓·↓·",
        ["strum-wb"] = "B·↓·↓·",
        ["pick-a2"] = "B·3·2·1·",
        ["pick-a4"] = "B3212323",
        ["pick-a6"] = "B32123",
        ["pick-u2"] = "4·3·2·1·",
        ["pick-u4"] = "43214321",
        ["pick-u3"] = "432123",
        ["pick-u6"] = "432123",
    };

    StringInstrument Instrument => book.Instrument;

    public static bool IsAccompaniment(string style) => Patterns.ContainsKey(style);

    /// <summary>The patterns that need no other signs than these.</summary>
    public static IEnumerable<string> PatternsOf(IEnumerable<char> signs) =>
        Patterns.Where(pattern => pattern.Value.Replace("·", "").All(signs.Contains)).Select(pattern => pattern.Key);

    public Stroke[] Arrange(string style)
    {
        if (style != Melody && tune.Chords.Count == 0)
            throw new ContentException($"\"{style}\" needs a tune with chord symbols");
        return style switch
        {
            Melody when arrangement.BrokenChords => PickFromShapes(),
            Melody => Finger(tune.Notes),
            MelodyWithBass => Fretboard.FingerOverBass(tune, [.. tune.Notes.Select(note => OnDownbeat(note, BassBelow))], Instrument),
            MelodyWithChords => Finger([.. tune.Notes.Select(note => OnDownbeat(note, ChordBelow))]),
            _ when IsAccompaniment(style) => Accompany(style),
            _ => throw new ContentException($"unknown arrangement \"{style}\""),
        };
    }

    Stroke[] Finger(IReadOnlyList<Note> notes)
    {
        List<Note> plucked = [.. notes.Where(note => !note.Has(Marks.Knock))];
        var fretted = (arrangement.RingsOn
            ? Fretboard.FingerBars(tune, plucked, Instrument)
            : Fretboard.Finger(tune, plucked, Instrument, arrangement.AllStrings)).ToDictionary(stroke => stroke.Start);
        return [.. notes.Select(note => note.Has(Marks.Knock) ? Stroke.Of(note, []) : AsShape(note) ?? fretted[note.Start])];
    }

    /// <summary>
    /// A written chord that is exactly a known shape is strummed as that shape, unless fingers can pluck it; these hold what they
    /// pluck as the shape is taught.
    /// </summary>
    Stroke? AsShape(Note note)
    {
        if (tune.Chords.Count == 0 || book.Find(tune.ChordAt(note.Start), fullBarre) is not { } shape)
            return null;
        var isStrummed = note.Has(Marks.Roll) || note.Pitches.Length > (arrangement.AllStrings ? 2 : 4);
        if (isStrummed && shape.Stops.Select(stop => stop.Pitch).ToHashSet().SetEquals(note.Pitches))
        {
            var marks = note.Has(Marks.Roll) ? note.Marks : note.Marks | Marks.Down;
            return new Stroke(note.Start, note.Length, shape.Stops, marks, shape);
        }

        var plucked = shape.Stops.Where(stop => note.Pitches.Contains(stop.Pitch)).ToArray();
        return note.Pitches.Length > 2 && plucked.Length == note.Pitches.Length && !arrangement.RingsOn
            ? Stroke.Of(note, plucked)
            : null;
    }

    Stroke[] PickFromShapes()
    {
        var lastString = 0;
        return [.. tune.Notes.Select(note => AsShape(note) ?? Pick(note))];

        // Where two strings of a shape sound alike, the hand goes on in the direction of string 1.
        Stroke Pick(Note note)
        {
            var shape = ShapeAt(note.Start);
            var places = shape.Stops.Where(stop => stop.Pitch == note.Top).ToList();
            if (places.Count == 0)
            {
                throw new ContentException(
                    $"bar {note.Start / tune.Bar + 1}: {note.Top} is not in the shape of {shape.Chord.Name}");
            }
            var place = places.FirstOrDefault(stop => stop.String < lastString, places[0]);
            lastString = place.String;
            return new Stroke(note.Start, note.Length, [place], note.Marks | Marks.Broken, shape);
        }
    }

    Note OnDownbeat(Note note, Func<Note, IEnumerable<int>> support) =>
        note.Start % tune.Bar == 0 ? note with { Pitches = [.. support(note).Append(note.Top).Distinct().Order()] } : note;

    IEnumerable<int> BassBelow(Note note) => Enumerable.Range(Instrument.Open.Min(), 12)
        .Where(pitch => pitch % 12 == tune.ChordAt(note.Start).Root && pitch < note.Top - 2);

    /// <summary>The melody takes the highest string that can play it; the strings behind it keep the chord's shape.</summary>
    IEnumerable<int> ChordBelow(Note note)
    {
        var melodyString = Array.FindIndex(Instrument.Open, open => note.Top >= open) + 1;
        return ShapeAt(note.Start).Stops.Where(stop => stop.String > melodyString && stop.Pitch < note.Top)
            .Select(stop => stop.Pitch);
    }

    Stroke[] Accompany(string style)
    {
        var pattern = (style, tune.Beats) switch { ("roll", 3) => "r·····", ("roll", 6) => "r··r··", _ => Patterns[style] };
        var signs = new List<(int Start, char Sign)>();
        var lastChord = Math.Max(tune.LastBar, tune.Chords[^1].Start);
        for (var tick = tune.CountIn; tick < lastChord; tick += Ticks.Eighth)
        {
            var sign = pattern[tick % tune.Bar / Ticks.Eighth % pattern.Length];
            if (sign != '·')
                signs.Add((tick, sign));
        }
        signs.Add((lastChord, style.StartsWith("strum") ? '↓' : 'r'));

        var ends = signs.Skip(1).Select(next => next.Start).Append(tune.Length);
        var picked = style.StartsWith("pick") ? Marks.Broken : Marks.None;
        return [.. signs.Zip(ends, (at, end) => Play(at.Sign, at.Start, end - at.Start, picked))];
    }

    Stroke Play(char sign, int start, int length, Marks picked)
    {
        var shape = ShapeAt(start);
        var (stops, marks) = sign switch
        {
            '↓' => (shape.Stops, Marks.Down),
            '↑' => (shape.Stops.TakeLast(Instrument.IsUkulele ? 3 : 4).ToArray(), Marks.Up),
            'x' => (shape.Stops, Marks.Down | Marks.Chop),
            'r' => (shape.Stops, Marks.Roll),
            'k' => ([], Marks.FingerKnock),
            'B' => ([shape.Stops[0]], picked),
            _ => (shape.On(sign - '0'), picked),
        };
        return stops.Length > 0 || sign == 'k'
            ? new Stroke(start, length, stops, marks, shape)
            : throw new ContentException($"bar {start / tune.Bar + 1}: {shape.Chord.Name} leaves out string {sign}");
    }

    ChordShape ShapeAt(int tick) => book.Find(tune.ChordAt(tick), fullBarre)
        ?? throw new ContentException(
            $"bar {tick / tune.Bar + 1}: the {Instrument.Name} has no shape for {tune.ChordAt(tick).Name}");
}
