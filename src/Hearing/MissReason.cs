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

    /// <summary>All keys were played in time, but equally far aside; a hand lies wrong, or the keyboard is transposed.</summary>
    Transposed,
    OctaveTooLow,
    OctaveTooHigh,

    /// <summary>Far more was tapped than asked for. Scripts tell this, not the engine.</summary>
    TooMany,

    SungTooLow,
    SungTooHigh,

    /// <summary>The voice stayed where it was while the notes went up and down.</summary>
    SungOnOnePitch,

    /// <summary>The speaker is louder in the microphone than the voice.</summary>
    Drowned,

    /// <summary>Much was sung, but in quite another key or too late.</summary>
    SungElsewhere,
}
