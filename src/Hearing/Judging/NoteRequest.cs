namespace Vesk.Hearing;

/// <summary>Asks whether a note or chord is played.</summary>
/// <param name="Slot">Comes back with the verdict. A request replaces an open one with the same slot.</param>
/// <param name="Pitches">MIDI numbers, copied when the request is made; zeros and negative numbers stand for no note.</param>
public readonly record struct NoteRequest(int Slot, IReadOnlyList<int> Pitches)
{
    public const int MostPitches = 16;

    /// <summary>The song time at which it is due; null for one window from now.</summary>
    public double? Time { get; init; }

    /// <summary>How many real seconds early or late it may be; 0 waits without limit.</summary>
    public double Window { get; init; } = 0.2;

    /// <summary>Its length in song seconds; matters for sung notes.</summary>
    public double Duration { get; init; }

    public Technique Technique { get; init; }

    /// <summary>
    /// What each string sounds without a finger, in the order of the pitches; null where there are no strings. It tells a finger
    /// that isn't down from a string that is struck besides.
    /// </summary>
    public IReadOnlyList<int>? OpenStrings { get; init; }

    /// <summary>The strings begin one after the other, all within half a second, and the first one gives the time.</summary>
    public bool Rolled { get; init; }

    /// <summary>
    /// Others may be played with it, as by a keyboard's other hand, but not all keys around it. Else a stroke over all strings is
    /// no answer to one note.
    /// </summary>
    public bool Accompanied { get; init; }

    /// <summary>
    /// Sung notes have no attack: they count when held within three quarters of a semitone, in any octave, for 40 % of their length.
    /// </summary>
    public bool Sung { get; init; }
}

/// <summary>How a note is played. Percussive and muted strokes have no pitch to check; the others count as they begin.</summary>
public enum Technique
{
    Plain = 0,
    Percussive = 10,
    Muted = 20,
    HalfBend = 30,
    FullBend = 40,
    Vibrato = 50,
}
