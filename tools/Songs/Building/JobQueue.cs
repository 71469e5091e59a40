using Vesk.Protocol;

namespace Vesk.Songs;

/// <summary>Something to be made.</summary>
/// <param name="Names">By these the server can order it.</param>
public sealed record Job(Action Work, params string[] Names);

/// <summary>Works through jobs in their order on all cores, but first through those that a learner is waiting for.</summary>
public sealed class JobQueue(IEnumerable<Job> jobs, MediaOrders? orders = null)
{
    readonly List<Job> waiting = [.. jobs];
    readonly HashSet<string> ordered = [];
    int failures;

    /// <summary>Prints what fails and returns how many did.</summary>
    public int Run(int workers)
    {
        Parallel.For(0, workers, _ => Work());
        return failures;
    }

    void Work()
    {
        while (Next() is { } job)
        {
            try
            {
                job.Work();
            }
            catch (ContentException error)
            {
                Interlocked.Increment(ref failures);
                Console.Error.WriteLine(error.Message);
            }
        }
    }

    Job? Next()
    {
        lock (waiting)
        {
            if (waiting.Count == 0)
                return null;
            ordered.UnionWith(orders?.Take() ?? []);
            var index = Math.Max(0, waiting.FindIndex(job => ordered.Overlaps(job.Names)));
            var next = waiting[index];
            waiting.RemoveAt(index);
            return next;
        }
    }
}
