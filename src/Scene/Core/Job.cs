namespace Vesk.Scene;

/// <summary>Work on another thread as the frame loop sees it; a routine can wait for it.</summary>
public sealed class Job<T> : IWaitable
{
    Task<T>? finished;

    public bool IsDone => finished != null;

    public Exception? Error => finished switch
    {
        { IsCanceled: true } => new OperationCanceledException(),
        _ => finished?.Exception?.InnerException,
    };

    /// <summary>What the work returned; throws what it threw.</summary>
    public T Result => (finished ?? throw new InvalidOperationException("The job is still running.")).GetAwaiter().GetResult();

    internal void Finish(Task<T> task) => finished = task;
}
