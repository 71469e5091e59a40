namespace Vesk.App.Practice;

/// <summary>What a score from 0 to 1 is worth.</summary>
[Scriptable]
public static class ScoreRules
{
    public const float PassMark = 0.6f;

    /// <summary>The stars, 0 to 3, that it wins.</summary>
    public static int ScoreToStarLevel(float score) => score switch { < PassMark => 0, < 0.75f => 1, < 0.85f => 2, _ => 3 };

    /// <summary>The percentage of all learners who are behind; oneself is one of them.</summary>
    public static int PercentBehind(float share) => Math.Min(99, Hundredths(share));

    // As a float 0.53 lies just below itself, and would count as 52.
    public static int Hundredths(float score) => (int)MathF.Floor(score * 100 + 0.0001f);
}
