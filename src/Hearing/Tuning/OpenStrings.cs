namespace Vesk.Hearing;

/// <summary>The pitches to which instruments are tuned, string 1 first.</summary>
public static class OpenStrings
{
    public static IReadOnlyList<int> Guitar { get; } = [64, 59, 55, 50, 45, 40];

    public static IReadOnlyList<int> Ukulele { get; } = [69, 64, 60, 67];
}
