namespace Vesk.Hearing;

/// <summary>
/// By how many semitones a string may miss its own note because a finger isn't down, or is on another fret.
/// </summary>
/// <param name="Steps">One bit for each, from <see cref="Lowest"/> on.</param>
readonly record struct Slips(int Steps)
{
    public const int Lowest = -12;
    public const int Highest = 1;

    /// <summary>The slips of a string of which nothing else is known.</summary>
    public static Slips Usual { get; } = new(BitOf(-4) | BitOf(-3) | BitOf(-2) | BitOf(-1) | BitOf(1));

    /// <summary>What a string sounds that isn't asked for at all is no mistake, for a hand may strum wide.</summary>
    /// <param name="asked">The chord's notes by string; 0 where none is asked for.</param>
    /// <param name="open">What each string sounds without a finger.</param>
    public static Slips Of(int midi, ReadOnlySpan<int> asked, IReadOnlyList<int> open)
    {
        var lifted = 0;
        var beside = 0;
        for (var i = 0; i < Math.Min(asked.Length, open.Count); i++)
        {
            if (asked[i] == midi)
                lifted |= BitOf(open[i] - midi);
            else if (asked[i] <= 0)
                beside |= BitOf(open[i] - midi);
        }
        return new((Usual.Steps | lifted) & ~beside);
    }

    public bool Include(int step) => (Steps & BitOf(step)) != 0;

    static int BitOf(int step) => step is >= Lowest and <= Highest and not 0 ? 1 << (step - Lowest) : 0;
}
