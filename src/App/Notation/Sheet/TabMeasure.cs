namespace Vesk.App.Notation;

/// <summary>
/// One measure of the sheet, drawn when it first comes into view. Its origin is the left end of the first string.
/// </summary>
public sealed partial class TabMeasure(SheetGeometry sheet, int id, IReadOnlyList<TabLyric> words) : Ink
{
    const float FretSize = 24;
    const float LyricSize = 32;
    const float Step = SheetGeometry.StringHeight;

    static readonly Color Paper = Color.Rgb(0xFFF6E6);
    static readonly Color Faint = Color.Rgb(0x9AA0BD);
    static readonly Color Muted = Color.Rgb(0x5B6183);

    MusicXML Score => sheet.Score;

    Measure_Node Measure => Score.GetMeasure(id);

    protected override void OnCreate()
    {
        base.OnCreate();
        DrawStaff();
        var columns = Score.allNotes.Where(note => note.measureId == Measure.measureId)
            .GroupBy(note => note.xOffset).OrderBy(column => column.Key)
            .Select(column => column.Any(IsFretted) ? column.Where(IsFretted).ToArray() : [column.First()]).ToArray();
        if (Measure.allNoteIsRests)
            DrawRest(DurationType.Duration_whole, sheet.measureWidth / 2);
        foreach (var column in columns.Where(column => !Measure.allNoteIsRests || column[0].isPercussive))
            DrawColumn(column);
        DrawRhythm([.. columns.Where(column => IsFretted(column[0]))]);
        DrawChords();
        DrawWords();
    }

    static bool IsFretted(Note_Node note) => !note.isResets && note._string >= 1;

    static float Y(Note_Node note) => (note._string - 1) * Step;

    /// <summary>The note may belong to another measure, as if the rows were one long line.</summary>
    float X(Note_Node note) => (Score.MeasureIndex(note.measureId) - id) * sheet.measureWidth + sheet.X(note.xOffset);

    void DrawStaff()
    {
        var right = sheet.measureWidth;
        var bottom = sheet.notesHeight;
        for (var line = 0; line < sheet.Strings; line++)
            Line(0, line * Step, right, line * Step, 2, Faint);
        Line(0, 0, 0, bottom, 3);
        Line(right, 0, right, bottom, 3);
        Label($"{id + 1}", 10, -22, 22, Muted);
        if (id == Score.GetMeasureCount() - 1)
            Box(right + 5, -1, 7, bottom + 2);
    }

    void DrawColumn(Note_Node[] column)
    {
        var first = column[0];
        var x = X(column[0]);
        if (!IsFretted(first))
        {
            if (first.isPercussive && first.percussiveType != PercussiveType.none)
                Cross(x, first.percussiveType == PercussiveType.thumb ? sheet.notesHeight + 20 : -28, 8);
            DrawRest(first.type, x);
            if (first.hasDot)
                Dot(x + 20, Step * 1.5f, 3);
            return;
        }
        if (first.isLeftMute)
            DrawLeftMute(first, x);
        foreach (var note in column.Where(note => !note.isLeftMute))
        {
            DrawFret(note, x);
            DrawTechniques(note, x);
        }
        if (first.direction != Direction.none && column.Any(note => note.harmonyId >= 0))
            DrawStrum(first, x - 20, column.Min(Y), column.Max(Y));
        DrawArticulations(first, x);
    }

    void DrawFret(Note_Node note, float x)
    {
        var fret = note.isMute ? "X" : note.isHarmonic ? $"<{note.fret}>" : note.isTieStop ? $"({note.fret})" : $"{note.fret}";
        var width = Label(fret, x, Y(note), FretSize, note.isTieStop ? Muted : Dark).PreferredWidth + 6;
        Box(x - width / 2, Y(note) - Step / 2, width, Step, Paper);
    }

    void DrawChords()
    {
        var free = float.MinValue;
        foreach (var harmony in Score.harmonyList.Where(harmony => harmony.MeasureId == Measure.measureId))
        {
            var left = Math.Max(sheet.X(harmony.Offset), free);
            free = TabHarmony.SetHarmony(this, harmony, left, sheet.Strings);
        }
    }

    void DrawWords()
    {
        var free = float.MinValue;
        foreach (var (word, _, beat) in words)
        {
            var label = Label(word.Trim(), 0, sheet.notesHeight + 66, LyricSize);
            label.Node.X = Math.Max(sheet.X(beat), free + label.PreferredWidth / 2);
            free = label.Node.X + label.PreferredWidth / 2 + (word.EndsWith(' ') ? 8 : 0);
        }
    }
}
