namespace Vesk.App.Notation;

/// <summary>A written note value in ticks, 240 to the quarter note.</summary>
public enum DurationType
{
    Duration_none = 0,
    Duration_whole = 960,
    Duration_half = 480,
    Duration_quarter = 240,
    Duration_eighth = 120,
    Duration_16th = 60,
    Duration_32nd = 30,
}

/// <summary>What one level of beams does at a note.</summary>
public enum Beam { Beam_none, Beam_begin, Beam_continue, Beam_end }

/// <summary>The stroke of a strummed or rolled chord.</summary>
public enum Direction { none, up, down }

/// <summary>The finger that hits the body of the instrument.</summary>
public enum PercussiveType { forefinger, thumb, none }

/// <summary>How far a string is bent.</summary>
public enum BendType { full, semitones, none }

/// <summary>The numbers of the fretting hand's fingers.</summary>
public static class Fingers
{
    public const int NoneFinger = -1;
    public const int ThumbFinger = 0;
    public const int IndexFinger = 1;
    public const int MidFinger = 2;
    public const int RingFinger = 3;
    public const int LittleFinger = 4;
}
