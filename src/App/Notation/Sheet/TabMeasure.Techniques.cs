namespace Vesk.App.Notation;

// The marks that say how a note is played.
public sealed partial class TabMeasure
{
    const float MarkSize = 22;

    /// <summary>Marks above the first string.</summary>
    const float MarkY = -26;

    // An arc to a note on another row ends at the edge of this one.
    float RowLeft => -(id % SheetGeometry.measuresCountOnRow) * sheet.measureWidth;

    float RowRight => RowLeft + SheetGeometry.measuresCountOnRow * sheet.measureWidth;

    void DrawTechniques(Note_Node note, float x)
    {
        var y = Y(note);
        if (note.tieNote is { } tied)
            Arc(x + 10, Math.Min(X(tied) - 16, RowRight), y + 8, -9);
        if (note.isVibrato)
            Wave(new(x - 6, MarkY), new(Math.Min(x + Math.Max(note.GetNoteWidth() * sheet.beatWidth - 20, 30), RowRight), MarkY));
        if (note.isBend)
            DrawBend(note, x + 12, y);
        if (note.isHammer && note.hammer_On is { type: "stop" or "continue" } hammer)
            DrawSlur(note, x, hammer.hammer_On ?? "");
        if (note.isSlide && note.slide is { type: "stop" or "continue" } slide)
        {
            var from = DrawSlur(note, x, "S");
            var climb = slide.isDownSlide ? -6 : 6;
            Line(from + 14, y + climb, x - 14, y - climb);
        }
    }

    /// <returns>Where the arc begins.</returns>
    float DrawSlur(Note_Node note, float x, string letter)
    {
        var before = Neighbour(note, -1);
        var from = Math.Max(before == null ? x - sheet.beatWidth : X(before), RowLeft);
        Arc(from, x, Y(note) - 14, 10);
        Label(letter, (from + x) / 2, Y(note) - 36, MarkSize);
        return from;
    }

    void DrawBend(Note_Node note, float x, float y)
    {
        Curve(8, t => new(x + 30 * MathF.Sin(t * MathF.PI / 2), float.Lerp(y, MarkY, t * t)));
        Path(new(x + 30, MarkY), 2, -6, 9, 0, 0, 6, 9);
        var amount = note.bendType switch { BendType.full => "full", BendType.semitones => "1/2", _ => "" };
        Label(amount, x + 30, MarkY - 12, MarkSize);
    }

    // A down stroke points down, as on the roll and in the clips, though the thin strings are at the top.
    void DrawStrum(Note_Node note, float x, float top, float bottom)
    {
        var (tail, tip) = note.direction == Direction.down ? (top - 8, bottom + 12) : (bottom + 8, top - 12);
        if (note.isArpeggiate)
            Wave(new(x, tail), new(x, tip));
        else
            Line(x, tail, x, tip, 2.5f);
        var back = Math.Sign(tail - tip) * 11;
        Path(new(x, tip), 2.5f, -6, back, 0, 0, 6, back);
    }

    void DrawLeftMute(Note_Node note, float x)
    {
        Cross(x, Step * 1.5f, 9);
        if (!note.isBrush)
            Dot(x, Step * 1.5f, 16, stroke: 2);
    }

    void DrawArticulations(Note_Node note, float x)
    {
        if (note.isStaccato)
            Dot(x, MarkY + 4, 3.5f);
        if (note.isAccent)
            Path(new(x, note.IsAccentAndStaccato ? MarkY - 14 : MarkY), 2.5f, -8, -6, 8, 0, -8, 6);
        if (note.isRightMute)
            DrawPalmMute(note, x);
    }

    // "P.M." at the first muted note of a run or a row, then dashes to its last.
    void DrawPalmMute(Note_Node note, float x)
    {
        const float y = MarkY - 16;
        var begins = Neighbour(note, -1) is not { isRightMute: true } before || X(before) < RowLeft;
        if (begins)
            Label("P.M.", x + 8, y, MarkSize);
        if (Neighbour(note, 1) is not { isRightMute: true } next)
        {
            if (!begins)
                Line(x, y - 5, x, y + 5);
            return;
        }
        for (var dash = x + (begins ? 36 : 0); dash < Math.Min(X(next), RowRight) - 6; dash += 13)
            Line(dash, y, dash + 6, y);
    }

    /// <summary>The first note of the position before or after.</summary>
    Note_Node? Neighbour(Note_Node note, int direction)
    {
        var start = note.id + direction;
        for (var index = start; index >= 0 && index < Score.GetAllNoteCount(); index += direction)
        {
            if (Score.allNotes[index] is { isChord: false } other
                && (other.measureId, other.xOffset) != (note.measureId, note.xOffset))
            {
                return other;
            }
        }
        return null;
    }

    void Cross(float x, float y, float reach)
    {
        Line(x - reach, y - reach, x + reach, y + reach, 3);
        Line(x - reach, y + reach, x + reach, y - reach, 3);
    }

    void Wave(Vector2 from, Vector2 to)
    {
        var waves = Math.Max((int)(Vector2.Distance(from, to) / 14), 1);
        var across = Vector2.Normalize(new(from.Y - to.Y, to.X - from.X)) * 3;
        Curve(waves * 4, t => Vector2.Lerp(from, to, t) + across * MathF.Sin(t * waves * MathF.Tau));
    }
}
