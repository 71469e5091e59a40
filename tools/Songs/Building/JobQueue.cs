using Vesk.Protocol;

namespace Vesk.Songs;

/// <summary>Something to be made, which says how far it is, from 0 to 1.</summary>
/// <param name="Names">By these the server can order it.</param>
public sealed record Job(Action<Action<double>> Work, params string[] Names)
{
    public bool HasFailed { get; init; }
}

/// <summary>
/// Works through jobs in their order on all cores. What a learner is waiting for begins at once beside them, and what has failed is
/// tried once more.
/// </summary>
public sealed class JobQueue(IEnumerable<Job> jobs, MediaOrders? orders = null)
{
    static readonly TimeSpan OrderInterval = TimeSpan.FromMilliseconds(100);

    readonly List<Job> waiting = [.. jobs];
    int failures;

    /// <summary>Prints what fails and returns how many did.</summary>
    public int Run(int workers)
    {
        var ordered = orders is null ? Task.CompletedTask : Task.Factory.StartNew(WorkOnOrders, TaskCreationOptions.LongRunning);
        Parallel.For(0, workers, _ => WorkOff());
        ordered.Wait();

        // What was ordered last may have failed after the others had ended.
        WorkOff();
        return failures;
    }

    void WorkOff()
    {
        while (Take(_ => true) is { } job)
            Work(job);
    }

    void WorkOnOrders()
    {
        var begun = new List<Task>();
        for (; waiting.Count > 0; Thread.Sleep(OrderInterval))
        {
            foreach (var name in orders!.Take())
            {
                if (Take(job => job.Names.Contains(name)) is { } job)
                    begun.Add(Task.Factory.StartNew(() => Work(job), TaskCreationOptions.LongRunning));
            }
        }
        Task.WaitAll([.. begun]);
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
        catch (Exception error) when (EndsOnlyThis(error) && !job.HasFailed)
        {
            lock (waiting)
                waiting.Add(job with { HasFailed = true });
        }
        catch (Exception error) when (EndsOnlyThis(error))
        {
            Array.ForEach(job.Names, name => orders?.GiveUp(name));
            Interlocked.Increment(ref failures);
            Console.Error.WriteLine(error.Message);
        }
    }

    /// <summary>The folder of a single song may be another user's, who has once built here.</summary>
    static bool EndsOnlyThis(Exception error) => error is ContentException or UnauthorizedAccessException;
}
