namespace Vesk.App.Notation;

/// <summary>One measure of a score.</summary>
public sealed class Measure_Node
{
    /// <summary>Index of the measure's element among the children of its part.</summary>
    public int measureId;
    public int divisions;

    /// <summary>Sum of the durations of all its notes, chord members included.</summary>
    public float duration;
    public int noteCount;
    public int firstNoteId;
    public int lastNoteId;
    public bool nextIsBrokenChord;
    public string? modeName;
    public bool nextMayBeMore;
    public bool allNoteIsRests = true;

    /// <summary>Quarter notes from the start of the song; pickup bars and changes of metre count as long as they are.</summary>
    public double StartQuarters { get; internal set; }
}
