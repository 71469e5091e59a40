namespace Vesk.App.Practice;

/// <summary>What the chord trainer gives for a chord, and takes for a skip.</summary>
public static class TrainerRules
{
    public const float VERY_GOOD_BEFORE_END = 0.5f;

    /// <returns>The grade is also the name of its picture.</returns>
    public static (string Grade, int Points) Judge(float seconds, float timeLimit) =>
        seconds > timeLimit ? ("good", 60) : seconds > timeLimit - VERY_GOOD_BEFORE_END ? ("veryGood", 80) : ("perfect", 100);

    /// <param name="skips">The skips of the run, this one included.</param>
    public static int SkipPenalty(int skips, int chords) => skips * 10 > chords * 3 ? 10 : skips > 2 ? 40 : 80;

    public static int Score(int total, int chords) => chords == 0 ? 0 : Math.Clamp(total / chords, 0, 100);
}
