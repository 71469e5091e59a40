namespace Vesk.Hearing;

/// <summary>What stands behind most of the notes that a run has missed.</summary>
public enum MissReason
{
    /// <summary>Other notes were played, or now this and now that was wrong.</summary>
    Various,

    /// <summary>Nothing that sounds like a note has reached the microphone.</summary>
    NothingHeard,

    /// <summary>The right notes were played, but too late to count.</summary>
    TooLate,
    TooEarly,
    SungTooLow,
    SungTooHigh,
}
