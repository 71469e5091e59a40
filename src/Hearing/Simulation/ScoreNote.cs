namespace Vesk.Hearing;

/// <summary>A note or chord of a song: MIDI numbers, and song seconds. Without pitches it is a percussive stroke.</summary>
public sealed record ScoreNote(double Time, IReadOnlyList<int> Pitches, double Duration)
{
    /// <summary>Null for what its pitches say: without any it is percussive.</summary>
    public Technique? Technique { get; init; }

    /// <summary>See <see cref="NoteRequest.OpenStrings"/>.</summary>
    public IReadOnlyList<int>? OpenStrings { get; init; }

    /// <summary>Asked for as a <see cref="NoteRequest.Rolled"/> chord.</summary>
    public bool Rolled { get; init; }
}
