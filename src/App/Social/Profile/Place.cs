namespace Vesk.App.Social;

/// <summary>A learner's place among all: up to the 20th it is a number, from there on a share.</summary>
static class Place
{
    const int LastNumber = 20;

    public static bool IsNumber(int rank) => rank is >= 1 and <= LastNumber;

    /// <summary>The share of learners who are at least as good.</summary>
    public static string ShareText(float leadingRatio)
    {
        // Single precision makes 0.9 a little less, which would round up to a whole percent more.
        var share = Math.Ceiling(Math.Round((1 - (double)leadingRatio) * 100, 2));
        return StrRes.Format("300114", Math.Clamp(share, 1, 100));
    }
}
