namespace Vesk.Scene;

/// <summary>Work on another thread as the frame loop sees it; a routine can wait for it.</summary>
public sealed class Job<T> : IWaitable
{
    Task<T>? finished;
    bool isAskedFor;

    public bool IsDone => finished != null;

    public Exception? Error => Ask() switch
    {
        { IsCanceled: true } => new OperationCanceledException(),
        var task => task?.Exception?.InnerException,
    };

    /// <summary>What the work returned; throws what it threw.</summary>
    public T Result => (Ask() ?? throw new InvalidOperationException("The job is still running.")).GetAwaiter().GetResult();

    internal void Finish(Task<T> task) => finished = task;

    /// <summary>Throws what the work threw, if neither error nor result has been asked for since it ended.</summary>
    internal void ThrowUnasked()
    {
        if (!isAskedFor)
            _ = Result;
    }

    Task<T>? Ask()
    {
        isAskedFor |= IsDone;
        return finished;
    }
}
