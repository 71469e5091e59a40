namespace Vesk.Songs;

/// <summary>The chord shapes of one instrument.</summary>
public sealed class ChordBook(StringInstrument instrument, IReadOnlyList<ChordShape> listed)
{
    public StringInstrument Instrument => instrument;

    /// <summary>The listed shapes, then one for every other chord that a listed shape can be moved to.</summary>
    public IEnumerable<ChordShape> All =>
        listed.Concat(Chord.All.Except(listed.Select(shape => shape.Chord)).Select(Moved).OfType<ChordShape>());

    public static ChordBook Read(StringInstrument instrument, string text, string file) => new(instrument,
    [
        .. text.Split('\n').Index()
            .Where(line => line.Item.Trim() is not ("" or ['#', ..]))
            .Select(line => ReadShape(instrument, line.Item.Trim().Split('\t'), $"{file}:{line.Index + 1}")),
    ]);

    public ChordShape? Find(Chord chord, bool fullBarre = false)
    {
        var shapes = listed.Where(shape => shape.Chord == chord);
        return (fullBarre ? shapes.LastOrDefault() : shapes.FirstOrDefault()) ?? Moved(chord);
    }

    ChordShape? Moved(Chord chord) => listed
        .Where(shape => shape.IsMovable && shape.Chord.Suffix == chord.Suffix && Find(shape.Chord, fullBarre: true) == shape)
        .Select(shape => shape.MovedUp(Spelling.ClassOf(chord.Root - shape.Chord.Root)))
        .MinBy(shape => shape.HighestFret);

    static ChordShape ReadShape(StringInstrument instrument, string[] columns, string place)
    {
        var strings = instrument.Open.Length;
        if (columns is not [var name, var frets, var fingers] || frets.Length != strings || fingers.Length != strings)
            throw new ContentException($"{place}: expected a name, {strings} frets and {strings} fingers");

        var chord = Chord.TryParse(name) ?? throw new ContentException($"{place}: unknown chord \"{name}\"");
        var stops = Enumerable.Range(0, strings).Where(index => frets[index] != 'x')
            .Select(index => instrument.At(strings - index, frets[index] - '0', fingers[index] - '0')).ToArray();
        var tones = stops.Select(stop => stop.Pitch % 12).Append(chord.Fifth).ToHashSet();
        if (!tones.SetEquals(chord.Tones))
            throw new ContentException($"{place}: {frets} does not sound as {name}");
        if (stops.Any(stop => stop.Finger is < 0 or > 4 || stop.Fret > 0 != stop.Finger > 0))
            throw new ContentException($"{place}: the fingers {fingers} do not hold {frets}");
        return new ChordShape(chord, stops);
    }
}
