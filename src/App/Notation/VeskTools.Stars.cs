namespace Vesk.App.Notation;

public static partial class VeskTools
{
    /// <summary>The stars, 0 to 3, that a score from 0 to 1 wins.</summary>
    public static int ScoreToStarLevel(float score) => score switch { < 0.6f => 0, < 0.75f => 1, < 0.85f => 2, _ => 3 };
}
