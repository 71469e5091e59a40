/*
 * Runs the benchmark groups named as arguments, or all without any, and exits with 0 if every
 * figure kept its limit, 1 if one did not and 2 for an unknown group; two special forms make the
 * process a helper instead.
 */
using Vesk.Benchmarks;

// Both helper forms must be matched before the group check, which would reject their arguments.
if (args is [StartBenchmark.EmptyWindowArgument])
{
    StartBenchmark.ShowEmptyWindow();
    return 0;
}
if (args is [MortalLearner.Argument, var way, var folder])
{
    MortalLearner.Live(folder, plays: way != MortalLearner.OnlyPays);
    return 0;
}

// Found by reflection, so a new benchmark needs only a parameterless constructor; classes may
// share a group.
var benchmarks = typeof(IBenchmark).Assembly.GetTypes()
    .Where(type => type.IsClass && !type.IsAbstract && type.IsAssignableTo(typeof(IBenchmark)))
    .Select(type => (IBenchmark)Activator.CreateInstance(type)!)
    .ToLookup(benchmark => benchmark.Group);

if (args.Any(group => !benchmarks.Contains(group)))
{
    Console.Error.WriteLine($"usage: Benchmarks [{string.Join(" | ", benchmarks.Select(group => group.Key))}]...");
    return 2;
}

var report = new Report();
foreach (var benchmark in benchmarks.Where(group => args.Length == 0 || args.Contains(group.Key)).SelectMany(group => group))
    benchmark.Run(report);
return report.AllWithinLimits ? 0 : 1;
