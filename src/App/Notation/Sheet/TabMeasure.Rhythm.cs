namespace Vesk.App.Notation;

// Stems, beams, flags and tuplet brackets under the strings, and the rests.
public sealed partial class TabMeasure
{
    const float BeamHeight = 5;
    const float BeamGap = 9;
    const float StubWidth = 14;

    float StemEnd => sheet.notesHeight + 36;

    static int FlagCount(DurationType type) => type switch
    {
        DurationType.Duration_eighth => 1,
        DurationType.Duration_16th => 2,
        DurationType.Duration_32nd => 3,
        _ => 0,
    };

    void DrawRhythm(Note_Node[][] columns)
    {
        var notes = Array.ConvertAll(columns, column => column[0]);
        foreach (var (index, note) in notes.Index())
        {
            if (note.type is DurationType.Duration_whole or DurationType.Duration_none)
                continue;
            var x = X(note);
            Line(x, note.type == DurationType.Duration_half ? sheet.notesHeight + 14 : columns[index].Max(Y) + Step / 2,
                x, StemEnd);
            for (var level = 0; level < FlagCount(note.type); level++)
                CreateBeam(note, notes.ElementAtOrDefault(index + 1), level);
            if (note.hasDot)
                Dot(x + 10, StemEnd - 5 - FlagCount(note.type) * BeamGap, 3);
            if (note.hasTuplet)
                DrawTuplet(notes[index..]);
        }
    }

    void CreateBeam(Note_Node note, Note_Node? next, int level)
    {
        var (x, y) = (X(note), StemEnd - BeamHeight - level * BeamGap);
        if (!note.HasBeam())
            Path(new(x, y + BeamHeight), 3, 0, 0, 10, -8, 13, -18);
        else if (note.beams[level] is Beam.Beam_begin or Beam.Beam_continue && next != null)
            Box(x, y, X(next) - x, BeamHeight);
        else if (note.beams[level] == Beam.Beam_none)
            Box(note.beams[0] == Beam.Beam_begin ? x : x - StubWidth, y, StubWidth, BeamHeight);
    }

    // A tuplet reaches to the end of its beam; without one it is a triplet.
    void DrawTuplet(Note_Node[] fromFirst)
    {
        var beamEnd = fromFirst[0].HasBeam() ? Array.FindIndex(fromFirst, note => note.beams[0] == Beam.Beam_end) : -1;
        var count = beamEnd > 0 ? beamEnd + 1 : 3;
        var left = X(fromFirst[0]);
        var right = X(fromFirst[Math.Min(count, fromFirst.Length) - 1]);
        var y = StemEnd + 11;
        var middle = (left + right) / 2;
        Path(new(0, y), 1.5f, left, -5, left, 0, middle - 10, 0);
        Path(new(0, y), 1.5f, right, -5, right, 0, middle + 10, 0);
        Label($"{count}", middle, y, MarkSize);
    }

    void DrawRest(DurationType type, float x)
    {
        if (type is DurationType.Duration_whole or DurationType.Duration_half)
            Box(x - 16, type == DurationType.Duration_whole ? Step : 2 * Step - 11, 32, 11, radius: 3);
        else if (FlagCount(type) == 0)
            Path(new(x, Step / 2), 4, -4, 0, 6, 12, -4, 22, 6, 33, -5, 33, -1, 44);
        else
            Line(x + 7, Step, x - 2 - 2 * FlagCount(type), Step + 18 + 10 * FlagCount(type), 2.5f);
        for (var flag = 0; flag < FlagCount(type); flag++)
        {
            Dot(x - 6 - 3 * flag, Step + 3 + 11 * flag, 4);
            Path(new(x - 3 * flag, Step + 11 * flag), 2, -6, 6, 1, 5, 7, 0);
        }
    }
}
