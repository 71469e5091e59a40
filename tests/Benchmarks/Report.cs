namespace Vesk.Benchmarks;

/// <summary>Prints one line "NAME VALUE LIMIT" for each figure and remembers whether all kept their limits.</summary>
public sealed class Report
{
    public bool AllWithinLimits { get; private set; } = true;

    public void AtMost(string name, double value, double limit) => Add(name, value, limit, value <= limit);

    public void AtLeast(string name, double value, double limit) => Add(name, value, limit, value >= limit);

    public static double MedianOfFive(Func<double> measure) => Enumerable.Range(0, 5).Select(_ => measure()).Order().ElementAt(2);

    void Add(string name, double value, double limit, bool within)
    {
        Console.WriteLine($"{name} {value:0.###} {limit:0.###}");
        AllWithinLimits &= within;
    }
}
