using Vesk.Protocol;

namespace Vesk.Songs;

/// <summary>Something to be made, which says how far it is, from 0 to 1.</summary>
/// <param name="Names">By these the server can order it.</param>
public sealed record Job(Action<Action<double>> Work, params string[] Names);

/// <summary>Works through jobs in their order on all cores. What a learner is waiting for begins at once beside them.</summary>
public sealed class JobQueue(IEnumerable<Job> jobs, MediaOrders? orders = null)
{
    static readonly TimeSpan OrderInterval = TimeSpan.FromMilliseconds(100);

    readonly List<Job> waiting = [.. jobs];
    int failures;

    /// <summary>Prints what fails and returns how many did.</summary>
    public int Run(int workers)
    {
        var ordered = orders is null ? Task.CompletedTask : Task.Factory.StartNew(WorkOnOrders, TaskCreationOptions.LongRunning);
        Parallel.For(0, workers, _ =>
        {
            while (Take(_ => true) is { } job)
                Work(job);
        });
        ordered.Wait();
        return failures;
    }

    void WorkOnOrders()
    {
        for (; waiting.Count > 0; Thread.Sleep(OrderInterval))
        {
            foreach (var name in orders!.Take())
            {
                if (Take(job => job.Names.Contains(name)) is { } job)
                    Work(job);
            }
        }
    }

    Job? Take(Predicate<Job> suits)
    {
        lock (waiting)
        {
            var index = waiting.FindIndex(suits);
            if (index < 0)
                return null;
            var job = waiting[index];
            waiting.RemoveAt(index);
            return job;
        }
    }

    void Work(Job job)
    {
        try
        {
            job.Work(progress => Array.ForEach(job.Names, name => orders?.Report(name, progress)));
        }
        catch (ContentException error)
        {
            Interlocked.Increment(ref failures);
            Console.Error.WriteLine(error.Message);
        }
    }
}
