namespace Vesk.Hearing;

/// <summary>Why right strings may sound wrong.</summary>
public enum Mistuning
{
    None,
    TooLow,
    TooHigh,

    /// <summary>So much too high that a capo may have been left on.</summary>
    PerhapsCapo,

    /// <summary>The strings do not agree with each other.</summary>
    Uneven,
}
