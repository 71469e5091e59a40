/*
 * Turns a chord symbol into a Harmony_Node with its place, root, bass, fret diagram and degrees,
 * and appends it to the score, where ReadNote takes the last harmony for the chord notes that
 * follow.
 */
namespace Vesk.App.Notation;

sealed partial class ScoreReader
{
    const int UsualDiagramFrets = 4;

    void ReadHarmony(ScorePart.Placed item)
    {
        var element = item.Element;
        // The offset is written in divisions and the onset in quarters: 2 at 4 divisions moves the
        // symbol by 0.5. A sum below 0 is held at the start of the measure.
        var shift = (ScoreElement.TryNumber(element.Child("offset")?.OwnText) ?? 0) / part.Divisions;
        var harmony = new Harmony_Node
        {
            id = score.harmonyList.Count,
            firstNoteId = score.notes.Count,
            MeasureId = measure.measureId,
            Offset = Beats(Math.Max(item.Onset + shift, 0)),
            root_step = element.Text("root-step") ?? "",
            root_alter = Accidental(ScoreElement.TryNumber(element.Text("root-alter"))),
            bass_step = element.Text("bass-step"),
            bass_alter = element.Text("bass-alter") switch { null => null, "1" => "#", _ => "" },
            frame_strings = element.Integer("frame-strings") ?? (isUkulele ? 4 : 6),
            frame_frets = element.Integer("frame-frets") ?? UsualDiagramFrets,
            first_frets = element.Integer("first-fret") ?? 1,
        };
        harmony.SetHarmonyKind(element.Text("kind") ?? "", element.Child("kind")?.Attribute("use-symbols") is "true" or "yes");

        foreach (var dot in element.Child("frame")?.ChildrenNamed("frame-note") ?? [])
        {
            // Frets are stored one up, so an open string gives 1 and fret 3 gives 4. A string
            // outside 1 to 6 is skipped.
            if (dot.Integer("string") is >= 1 and <= 6 and var number && dot.Integer("fret") is { } fret)
                harmony.frame_notes[number - 1] = fret + 1;
        }
        foreach (var degree in element.ChildrenNamed("degree"))
        {
            harmony.degrees.Add(new Degree(
                degree.Text("degree-value") ?? "", degree.Text("degree-alter") ?? "", degree.Text("degree-type") ?? ""));
        }
        score.AddHarmony(harmony);
    }
}
