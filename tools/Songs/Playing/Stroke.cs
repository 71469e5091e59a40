namespace Vesk.Songs;

/// <summary>
/// Where one pitch is played. Strings count from the thinnest; keys have string 0; finger 0 holds nothing down.
/// </summary>
public readonly record struct Stop(int Pitch, int String, int Fret, int Finger, bool IsLeftHand = false);

/// <summary>One attack of the learner, with the chord shape that the hand holds if it holds one.</summary>
public sealed record Stroke(int Start, int Length, Stop[] Stops, Marks Marks = Marks.None, ChordShape? Shape = null)
{
    public int End => Start + Length;

    public bool UsesBothHands => Stops.DistinctBy(stop => stop.IsLeftHand).Count() == 2;

    public bool Has(Marks any) => (Marks & any) != 0;

    public static Stroke Of(Note note, Stop[] stops) => new(note.Start, note.Length, stops, note.Marks);
}
