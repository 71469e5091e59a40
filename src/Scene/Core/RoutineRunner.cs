namespace Vesk.Scene;

enum RoutinePhase { Frame, FixedStep, Drawn }

/// <summary>All routines of a stage, in the order in which they were started.</summary>
sealed class RoutineRunner
{
    readonly List<Routine> routines = [];

    public void Add(Routine routine) => routines.Add(routine);

    public void Run(RoutinePhase phase)
    {
        for (int i = 0, count = routines.Count; i < count; i++)
        {
            if (!routines[i].IsDone && routines[i].Phase == phase)
                routines[i].Advance();
        }
        routines.RemoveAll(static routine => routine.IsDone);
    }
}
