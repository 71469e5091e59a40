namespace Vesk.App.Notation;

/// <summary>One part of a score. It places the content of its measures in time, one after the other.</summary>
/// <param name="measures">The part's children; null for those that are no measure.</param>
sealed class ScorePart(List<ScoreElement?> measures)
{
    /// <summary>Onsets are snapped to this many steps a quarter, so that triplets meet another voice's beats.</summary>
    const double Grid = 64 * 9 * 5 * 7 * 11;

    const int CommonTime = 4;

    /// <summary>Semitones from written to sounding pitch, by staff; "" stands for all staves.</summary>
    readonly Dictionary<string, int> transpositions = [];

    /// <summary>A note, chord symbol, direction or sound with its place in the measure, in quarter notes.</summary>
    public readonly record struct Placed(
        ScoreElement Element, double Onset, double Length = 0, double Duration = 0, int Transposition = 0);

    public List<ScoreElement?> Measures => measures;

    public double Divisions { get; private set; } = 1;

    public double QuartersPerMeasure { get; private set; } = CommonTime;

    /// <summary>The content of the measure last placed, all voices merged in time order.</summary>
    public List<Placed> Items { get; private set; } = [];

    /// <summary>How many quarter notes of the measure last placed are written out.</summary>
    public double Filled { get; private set; }

    public static List<ScorePart> AllOf(ScoreElement root) => root.Tag == "score-timewise"
        ? [.. root.ChildrenNamed("measure").SelectMany(measure => measure.ChildrenNamed("part"))
            .GroupBy(part => part.Attribute("id"), (_, measures) => new ScorePart([.. measures]))]
        : root.ChildrenNamed("part").ConvertAll(Of);

    public static (int Beats, int BeatType) FirstMetre(ScoreElement root) => ReadMetre(root) ?? (CommonTime, CommonTime);

    /// <summary>The first note with such an element inside.</summary>
    public ScoreElement? FirstNoteWith(string tag)
    {
        foreach (var measure in measures.OfType<ScoreElement>())
        {
            foreach (var child in measure.Children)
            {
                if (child.Tag == "note" && child.WithText(tag) != null)
                    return child;
            }
        }
        return null;
    }

    public void Place(ScoreElement measure)
    {
        Place(measure, byValue: false);
        if (measure.Has("backup"))
            Items = [.. Items.OrderBy(item => item.Onset)];

        // Durations may be rounded or say how long a key is held. Where only the note values fill the measure, those hold.
        else if (Filled != QuartersPerMeasure && Place(measure, byValue: true) != QuartersPerMeasure)
            Place(measure, byValue: false);
    }

    double Place(ScoreElement measure, bool byValue)
    {
        Items.Clear();
        Filled = 0;
        double cursor = 0, onset = 0;
        foreach (var child in measure.Children)
        {
            switch (child.Tag)
            {
                case "note" when !child.Has("grace"):
                    var duration = DurationOf(child);
                    if (!child.Has("chord"))
                    {
                        onset = Snap(cursor);
                        cursor += (byValue ? ValueOf(child) : null) ?? duration / Divisions;
                    }
                    Items.Add(new Placed(child, onset, duration / Divisions, duration, TranspositionOf(child)));
                    break;
                case "harmony" or "direction" or "sound":
                    Items.Add(new Placed(child, Snap(cursor)));
                    break;
                case "backup":
                    cursor = Math.Max(0, cursor - DurationOf(child) / Divisions);
                    break;
                case "forward":
                    cursor += DurationOf(child) / Divisions;
                    break;
                case "attributes" or "divisions":
                    ReadAttributes(child);
                    break;
            }
            Filled = Math.Max(Filled, Snap(cursor));
        }
        return Filled;
    }

    static ScorePart Of(ScoreElement part)
    {
        var measures = new List<ScoreElement?>();
        foreach (var child in part.Children)
            measures.Add(child.Tag == "measure" ? child : null);
        return new ScorePart(measures);
    }

    static (int Beats, int BeatType)? ReadMetre(ScoreElement within)
    {
        if (within.Text("beats") is not { } beats)
            return null;
        var count = beats.Split('+').Sum(group => ScoreElement.TryNumber(group) ?? double.NaN);
        var unit = ScoreElement.TryNumber(within.Text("beat-type")) ?? CommonTime;
        return count >= 1 && unit >= 1 ? ((int)Math.Ceiling(count), (int)unit) : null;
    }

    static double Snap(double quarters) => Math.Round(quarters * Grid) / Grid;

    void ReadAttributes(ScoreElement attributes)
    {
        if (attributes.Number("divisions") is { } written)
            Divisions = written >= 1 / Grid ? written : throw attributes.Error("<divisions> must be above 0");
        if (ReadMetre(attributes) is (var beats, var beatType))
            QuartersPerMeasure = beats * 4.0 / beatType;
        foreach (var transpose in attributes.ChildrenNamed("transpose"))
        {
            var staff = transpose.Attribute("number");
            if (staff == null)
                transpositions.Clear();
            var semitones = transpose.Number("chromatic") ?? 0;
            var octaves = transpose.Number("octave-change") ?? 0;
            transpositions[staff ?? ""] = (int)(semitones + 12 * octaves);
        }
    }

    int TranspositionOf(ScoreElement note) => transpositions.Count == 0
        ? 0
        : transpositions.GetValueOrDefault(note.Child("staff")?.OwnText ?? "1", transpositions.GetValueOrDefault(""));

    double DurationOf(ScoreElement element)
    {
        if (element.Number("duration") is { } duration)
            return duration >= 0 ? duration : throw element.Error("<duration> is negative");
        return (ValueOf(element) ?? throw element.Error("there is no <duration>")) * Divisions;
    }

    /// <summary>The quarter notes that a note is drawn as, if it says so. A whole rest fills any measure.</summary>
    double? ValueOf(ScoreElement note)
    {
        if (NoteValue.Quarters(note.Child("type")?.OwnText) is not { } quarters)
            return null;
        if (quarters == 4 && note.Has("rest"))
            return note.Number("duration") / Divisions ?? QuartersPerMeasure;
        var tuplet = note.Child("time-modification");
        var share = (tuplet?.Number("normal-notes"), tuplet?.Number("actual-notes")) is (>= 1 and var normal, >= 1 and var actual)
            ? normal / actual
            : 1;
        return NoteValue.Dotted(quarters, note.ChildrenNamed("dot").Count) * share;
    }
}
