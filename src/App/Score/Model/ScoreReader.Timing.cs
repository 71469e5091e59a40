namespace Vesk.App.Score;

sealed partial class ScoreReader
{
    /// <summary>
    /// Onsets are snapped to this many steps a quarter, so that the triplets of one voice meet the beats of another.
    /// </summary>
    const double Grid = 64 * 9 * 5 * 7 * 11;

    /// <summary>A note, chord symbol or direction with its place in the measure; onset and length are in quarter notes.</summary>
    readonly record struct Placed(ScoreElement Element, double Onset, double Length = 0, double Duration = 0);

    /// <summary>The content of a measure in time order, all voices merged, and how many quarter notes it fills.</summary>
    (List<Placed> Items, double Filled) PlaceInTime(ScoreElement element)
    {
        var items = new List<Placed>();
        var hasVoices = element.Child("backup") != null;
        double cursor = 0, onset = 0, filled = 0;
        foreach (var child in element.Children)
        {
            switch (child.Tag)
            {
                case "note" when child.Child("grace") == null:
                    var duration = DurationOf(child);
                    FollowTuplet(child, "start");
                    if (child.Child("chord") == null)
                    {
                        onset = Snap(cursor);
                        cursor += (hasVoices ? null : WrittenLength(child)) ?? duration / divisions;
                    }
                    FollowTuplet(child, "stop");
                    if (IsForPlayer(child))
                        items.Add(new Placed(child, onset, duration / divisions, duration));
                    break;
                case "harmony" or "direction":
                    items.Add(new Placed(child, Snap(cursor)));
                    break;
                case "backup":
                    cursor = Math.Max(0, cursor - DurationOf(child) / divisions);
                    break;
                case "forward":
                    cursor += DurationOf(child) / divisions;
                    break;
                case "attributes" or "divisions":
                    ReadAttributes(child);
                    break;
            }
            filled = Math.Max(filled, Snap(cursor));
        }
        return (hasVoices ? [.. items.OrderBy(item => item.Onset)] : items, filled);
    }

    void ReadAttributes(ScoreElement attributes)
    {
        if (attributes.Number("divisions") is { } written)
            divisions = written >= 1 / Grid ? written : throw attributes.Error("<divisions> must be above 0");
        if (ReadMetre(attributes) is var (beats, beatType))
            quartersPerMeasure = beats * 4.0 / beatType;
    }

    double DurationOf(ScoreElement element)
    {
        if (element.Number("duration") is { } duration)
            return duration >= 0 ? duration : throw element.Error("<duration> is negative");
        var quarters = NoteValue.Quarters(element.Text("type")) ?? throw element.Error("there is no <duration>");
        return NoteValue.Dotted(quarters, element.ChildrenNamed("dot").Count) * divisions;
    }

    /// <summary>The length of the note as it is drawn, or null where only its duration can tell.</summary>
    double? WrittenLength(ScoreElement note)
    {
        if (measure.isTuplet || NoteValue.Quarters(note.Child("type")?.Value) is not { } quarters)
            return null;
        var dots = 0;
        foreach (var child in note.Children)
        {
            // A whole rest fills any measure.
            if (child.Tag == "time-modification" || child.Tag == "rest" && quarters >= 4)
                return null;
            if (child.Tag == "dot")
                dots++;
        }
        return NoteValue.Dotted(quarters, dots);
    }

    void FollowTuplet(ScoreElement note, string edge)
    {
        foreach (var child in note.Children)
            if (child.Tag == "notations")
                foreach (var mark in child.Children)
                    if (mark.Tag == "tuplet" && mark.Attribute("type") == edge)
                        measure.isTuplet = edge == "start";
    }

    bool IsForPlayer(ScoreElement note) =>
        note.Child("cue") == null && (tablatureStaff == null || (note.Child("staff")?.Value ?? tablatureStaff) == tablatureStaff);

    static double Snap(double quarters) => Math.Round(quarters * Grid) / Grid;
}
