namespace Vesk.Hearing;

/// <summary>What the nets make of a note or chord at a frame.</summary>
/// <param name="Score">The log-odds that it is rightly played, its last string beginning there.</param>
/// <param name="First">Where its first string begins, in frames from there.</param>
/// <param name="Last">Where its last one does.</param>
/// <param name="Slip">Where a strum ends, the log-odds that one of its strings is a fret off.</param>
readonly record struct Opinion(float Score, float First, float Last, float Slip = 0)
{
    public const float Never = -20;

    /// <summary>Whether what sounds after the strum has to bear it out.</summary>
    public bool IsDoubtful { get; init; }

    public static Opinion None => new(Never, 0, 0);
}
