namespace Vesk.Songs;

/// <summary>How a note is played. Hammer-on, pull-off and slide lead to it from the note before.</summary>
[Flags]
public enum Marks
{
    None = 0,
    HammerOn = 1 << 0,
    PullOff = 1 << 1,
    Slide = 1 << 2,
    HalfBend = 1 << 3,
    FullBend = 1 << 4,
    Vibrato = 1 << 5,
    PalmMute = 1 << 6,
    ThumbKnock = 1 << 7,
    FingerKnock = 1 << 8,
    Roll = 1 << 9,
    Accent = 1 << 10,
    Staccato = 1 << 11,
    Down = 1 << 12,
    Up = 1 << 13,
    Chop = 1 << 14,
    Broken = 1 << 15,
    Bend = HalfBend | FullBend,
    Knock = ThumbKnock | FingerKnock,
    Joined = HammerOn | PullOff | Slide,
}

/// <summary>One attack of a tune: ticks, and MIDI numbers from the lowest.</summary>
public sealed record Note(int Start, int Length, int[] Pitches, Marks Marks = Marks.None)
{
    public int End => Start + Length;

    public int Top => Pitches[^1];

    public bool Has(Marks any) => (Marks & any) != 0;
}

/// <summary>A word of the lyrics and the ticks through which it is sung.</summary>
public sealed record Word(string Text, int Start, int End);
