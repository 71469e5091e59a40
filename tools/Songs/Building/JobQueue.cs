using Vesk.Protocol;
using Vesk.Server;

namespace Vesk.Songs;

/// <summary>Something to be made, which says how far it is, from 0 to 1.</summary>
/// <param name="Names">By these the server can order it.</param>
public sealed record Job(Action<Action<double>> Work, params string[] Names)
{
    public bool HasFailed { get; init; }
}

/// <summary>
/// Works through jobs in their order on all cores. What a learner is waiting for begins at once beside them, what has failed is
/// tried once more, and what finds no room on the disk as soon as there is some.
/// </summary>
public sealed class JobQueue(IEnumerable<Job> jobs, MediaOrders? orders = null)
{
    /// <summary>Bytes that a long clip needs while it is made.</summary>
    const long LeastRoom = 50_000_000;

    static readonly TimeSpan OrderInterval = TimeSpan.FromMilliseconds(100);
    static readonly TimeSpan RoomInterval = TimeSpan.FromSeconds(1);
    static readonly Lock LookingForRoom = new();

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
        catch (Exception error) when (LacksRoom(error))
        {
            AwaitRoom(job);
            lock (waiting)
                waiting.Insert(0, job);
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
            Tell(() => Console.Error.WriteLine(error.Message));
        }
    }

    void AwaitRoom(Job job)
    {
        Tell(() => Array.ForEach(job.Names, name => orders?.ReportNoRoom(name)));

        // One looks for all.
        lock (LookingForRoom)
        {
            if (!HasRoom())
                Tell(() => Console.Error.WriteLine("The disk is full. This goes on as soon as there is room."));
            while (!HasRoom())
                Thread.Sleep(RoomInterval);
        }
        Tell(() => Array.ForEach(job.Names, name => orders?.Report(name, 0)));
    }

    static bool HasRoom() => DiskRoom.For(Checkout.Media) >= LeastRoom && DiskRoom.For(Checkout.Cache) >= LeastRoom;

    static void Tell(Action tell)
    {
        try
        {
            tell();
        }
        catch (IOException)
        {
            // It goes to a file on the full disk.
        }
    }

    /// <summary>ffmpeg tells it in the system's words.</summary>
    static bool LacksRoom(Exception error) => error is IOException failure
        ? DiskFault.IsFull(failure)
        : error.Message.Contains("No space left on device") || error.Message.Contains("Disk quota exceeded");

    /// <summary>The folder of a single song may be another user's, who has once built here.</summary>
    static bool EndsOnlyThis(Exception error) => error is ContentException or UnauthorizedAccessException;
}
