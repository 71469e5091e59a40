using System.Collections.Concurrent;

namespace Vesk.Scene;

// The only members that other threads may use, beside the services and the reports.
public sealed partial class Stage
{
    readonly ConcurrentQueue<Action> posted = new();
    readonly object busyGate = new();
    int busy;

    /// <summary>Queues an action for the start of the next frame.</summary>
    public void Post(Action action) => posted.Enqueue(action);

    /// <summary>
    /// Does work on another thread. The job ends, and <paramref name="done"/> runs, at the start of a later frame. A failure
    /// for which nobody has asked by the next one is reported, so ask for it also where the result is no longer needed.
    /// </summary>
    public Job<T> Background<T>(Func<Task<T>> work, Action<Job<T>>? done = null)
    {
        var job = new Job<T>();
        var busyMark = MarkBusy();
        Task.Run(work).ContinueWith(task =>
        {
            Post(() =>
            {
                job.Finish(task);
                if (task.IsFaulted)
                    Post(job.ThrowUnasked);
                done?.Invoke(job);
            });
            busyMark.Dispose();
        }, TaskContinuationOptions.ExecuteSynchronously);
        return job;
    }

    public Job<T> Background<T>(Func<T> work, Action<Job<T>>? done = null) => Background(() => Task.FromResult(work()), done);

    /// <summary>Until the result is disposed, a stepped clock stands still.</summary>
    public IDisposable MarkBusy()
    {
        lock (busyGate)
            busy++;
        return new BusyMark(this);
    }

    /// <summary>
    /// For hosts that step the clock: blocks until no more work than that is under way. False when the time ran out.
    /// </summary>
    public bool WaitUntilIdle(TimeSpan limit, int exceptFor = 0)
    {
        lock (busyGate)
        {
            while (busy > exceptFor)
            {
                if (!Monitor.Wait(busyGate, limit))
                    return false;
            }
            return true;
        }
    }

    void RunPosted()
    {
        for (var left = posted.Count; left > 0 && posted.TryDequeue(out var action); left--)
            Guard(action);
    }

    sealed class BusyMark(Stage stage) : IDisposable
    {
        bool released;

        public void Dispose()
        {
            lock (stage.busyGate)
            {
                if (!released)
                {
                    stage.busy--;
                    Monitor.PulseAll(stage.busyGate);
                }
                released = true;
            }
        }
    }
}
