using System.Collections;

namespace Vesk.Scene;

public abstract partial class Component
{
    List<Routine>? routines;

    /// <summary>
    /// Runs the first step now and the others as their waits end (see <see cref="Wait"/>). The routine bears the name of
    /// its iterator method and ends when the object is hidden; on a hidden object it doesn't start.
    /// </summary>
    public Routine StartRoutine(IEnumerator steps) =>
        Begin(new Routine(this, steps, Routine.NameOf(steps), isDelayedCall: false));

    /// <summary>Stops the routines of the same name first.</summary>
    public Routine RestartRoutine(IEnumerator steps)
    {
        StopRoutine(Routine.NameOf(steps));
        return StartRoutine(steps);
    }

    public void StopRoutine(string name) => Stop(name, delayedCalls: false);

    public void StopAllRoutines() => Stop(null, delayedCalls: false);

    /// <summary>Calls once after a time, also if the object is hidden by then. The call bears the method's name.</summary>
    public Routine After(double seconds, Action action) => Delay(seconds, null, action);

    /// <summary>Calls again and again, also while the object is hidden.</summary>
    public Routine Every(double seconds, Action action) => Delay(seconds, seconds, action);

    /// <summary>Cancels all delayed and repeated calls.</summary>
    public void CancelDelayed() => Stop(null, delayedCalls: true);

    /// <summary>Calls the operation of that name, also a private one; an iterator is started. False if there is none.</summary>
    public bool Call(string operation, params object?[] arguments)
    {
        if (Operations.Find(GetType(), operation, arguments) is not { } method)
            return false;
        if (method.Run(this, arguments) is IEnumerator steps)
            StartRoutine(steps);
        return true;
    }

    internal void Forget(Routine routine) => routines?.Remove(routine);

    Routine Delay(double first, double? interval, Action action)
    {
        return Begin(new Routine(this, Calls(), action.Method.Name, isDelayedCall: true));

        IEnumerator Calls()
        {
            for (var due = Clock.Time + first; ; due = Math.Max(due + interval.Value, Clock.Time))
            {
                yield return Wait.Seconds(due - Clock.Time);
                Stage.Guard(action, Node);
                if (interval == null)
                    yield break;
            }
        }
    }

    Routine Begin(Routine routine)
    {
        if (IsDestroyed || !(routine.IsDelayedCall || Node.ActiveInHierarchy))
        {
            routine.Stop();
            return routine;
        }
        (routines ??= []).Add(routine);
        Stage.Routines.Add(routine);
        routine.Advance();
        return routine;
    }

    void Stop(string? name, bool delayedCalls)
    {
        for (var i = (routines?.Count ?? 0) - 1; i >= 0; i--)
        {
            if (i < routines!.Count && routines[i].IsDelayedCall == delayedCalls && (name == null || routines[i].Name == name))
                routines[i].Stop();
        }
    }
}
