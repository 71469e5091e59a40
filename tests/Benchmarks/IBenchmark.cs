namespace Vesk.Benchmarks;

/// <summary>Some figures of one group; the group's name is what is given on the command line.</summary>
public interface IBenchmark
{
    string Group { get; }

    void Run(Report report);
}
