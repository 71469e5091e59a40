namespace Vesk.Hearing;

/// <summary>
/// Keeps the tables of answered requests for the next time that the same chord is asked for; songs repeat theirs.
/// </summary>
sealed class SpareNotes
{
    readonly List<(Technique Technique, ExpectedNote[] Notes)> spares = [];

    public ExpectedNote[] Take(ReadOnlySpan<int> chord, Technique technique)
    {
        for (var i = spares.Count - 1; i >= 0; i--)
        {
            var notes = spares[i].Notes;
            if (spares[i].Technique != technique || !AreFor(notes, chord))
                continue;
            spares.RemoveAt(i);
            foreach (var note in notes)
                note.Reset();
            return notes;
        }
        return Make([.. chord], technique);
    }

    /// <summary>The audio thread must have done with them.</summary>
    public void Return(ExpectedNote[] notes, Technique technique) => spares.Add((technique, notes));

    public void Clear() => spares.Clear();

    static ExpectedNote[] Make(int[] chord, Technique technique) =>
        [.. chord.Select(midi => new ExpectedNote(midi, chord, technique))];

    static bool AreFor(ExpectedNote[] notes, ReadOnlySpan<int> chord)
    {
        for (var i = 0; i < notes.Length && i < chord.Length; i++)
            if (notes[i].Target.Midi != chord[i])
                return false;
        return notes.Length == chord.Length;
    }
}
