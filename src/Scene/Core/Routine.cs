using System.Collections;

namespace Vesk.Scene;

/// <summary>An iterator that runs across frames; also the handle that stops it and that others can wait for.</summary>
public sealed class Routine : IWaitable
{
    // Frame times are sums of fractions: a wait of whole frames must not take one more.
    const double Slack = 1e-6;

    readonly Component owner;
    readonly Stack<IEnumerator> stack = new();
    IWaitable? awaited;
    double dueTime;
    long dueFrame;
    bool isAdvancing;

    internal Routine(Component owner, IEnumerator steps, string name, bool isDelayedCall)
    {
        this.owner = owner;
        stack.Push(steps);
        Name = name;
        IsDelayedCall = isDelayedCall;
    }

    public string Name { get; }

    public bool IsDone { get; private set; }

    internal bool IsDelayedCall { get; }

    internal bool WaitsForDrawing { get; private set; }

    /// <summary>Ends the routine where it stands; its finally blocks run.</summary>
    public void Stop()
    {
        if (IsDone)
            return;
        IsDone = true;
        owner.Forget(this);
        if (!isAdvancing)
            Unwind();
    }

    /// <summary>The compiler calls the class of an iterator method M "&lt;M&gt;d__1".</summary>
    internal static string NameOf(IEnumerator steps)
    {
        var name = steps.GetType().Name;
        return name.StartsWith('<') ? name[1..name.IndexOf('>')] : name;
    }

    /// <summary>Takes the next step if the wait is over.</summary>
    internal void Advance()
    {
        isAdvancing = true;
        try
        {
            if (owner.Clock.Frame >= dueFrame && owner.Clock.Time >= dueTime && awaited?.IsDone != false)
                RunToNextWait();
        }
        catch (Exception failure)
        {
            owner.Stage.Report(failure, owner.Node);
            Stop();
        }
        isAdvancing = false;
        if (IsDone)
            Unwind();
    }

    void RunToNextWait()
    {
        while (!IsDone)
        {
            if (!stack.TryPeek(out var steps))
            {
                Stop();
            }
            else if (!steps.MoveNext())
            {
                stack.Pop();
            }
            else if (steps.Current is IEnumerator inner)
            {
                stack.Push(inner);
            }
            else
            {
                WaitFor(steps.Current);
                return;
            }
        }
    }

    void WaitFor(object? wait)
    {
        if (wait is not (null or Wait or IWaitable))
            throw new InvalidOperationException($"The routine {Name} can't wait for a {wait.GetType().Name}.");
        var timed = wait as Wait;
        awaited = wait as IWaitable;
        WaitsForDrawing = wait == Wait.EndOfFrame;
        dueTime = owner.Clock.Time + (timed?.Duration ?? 0) - Slack;
        dueFrame = owner.Clock.Frame + (timed?.FrameCount ?? 1);
    }

    void Unwind()
    {
        while (stack.TryPop(out var steps))
        {
            if (steps is IDisposable disposable)
                owner.Stage.Guard(disposable.Dispose, owner.Node);
        }
    }
}
