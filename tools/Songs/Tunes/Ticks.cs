namespace Vesk.Songs;

/// <summary>Musical time is counted in ticks, which keep triplets and thirty-seconds whole.</summary>
public static class Ticks
{
    public const int Whole = 960;
    public const int Half = 480;
    public const int Quarter = 240;
    public const int Eighth = 120;
    public const int Sixteenth = 60;

    /// <summary>Every so many ticks, from the first up to but without the second.</summary>
    public static IEnumerable<int> Steps(int from, int to, int step) =>
        Enumerable.Range(0, (to - from + step - 1) / step).Select(index => from + index * step);

    public static double ToSeconds(double ticks, double tempo) => ticks / Quarter * 60 / tempo;
}
