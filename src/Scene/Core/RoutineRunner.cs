namespace Vesk.Scene;

/// <summary>All routines of a stage, in the order in which they were started.</summary>
sealed class RoutineRunner
{
    readonly List<Routine> routines = [];

    public void Add(Routine routine) => routines.Add(routine);

    /// <param name="afterDrawing">Runs those that wait for the end of the frame, else all others.</param>
    public void Run(bool afterDrawing)
    {
        for (int i = 0, count = routines.Count; i < count; i++)
        {
            if (!routines[i].IsDone && routines[i].WaitsForDrawing == afterDrawing)
                routines[i].Advance();
        }
        routines.RemoveAll(static routine => routine.IsDone);
    }
}
