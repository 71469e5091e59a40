namespace Vesk.Songs;

/// <summary>Chooses one option for each step so that the options and the moves between them cost least.</summary>
public static class CheapestPath
{
    /// <param name="move">The cost of going to the step with this index, from one option to another.</param>
    public static T[] Through<T>(IReadOnlyList<T[]> steps, Func<T, double> cost, Func<int, T, T, double> move)
    {
        if (steps.Count == 0)
            return [];
        var totals = steps[0].Select(cost).ToArray();
        var cameFrom = new int[steps.Count][];
        for (var step = 1; step < steps.Count; step++)
        {
            var ways = steps[step]
                .Select(option => steps[step - 1].Select((before, index) =>
                    (Total: totals[index] + move(step, before, option), index)).Min())
                .ToArray();
            cameFrom[step] = [.. ways.Select(way => way.index)];
            totals = [.. ways.Select((way, index) => way.Total + cost(steps[step][index]))];
        }

        var path = new T[steps.Count];
        var at = Array.IndexOf(totals, totals.Min());
        for (var step = steps.Count - 1; step >= 0; step--)
        {
            path[step] = steps[step][at];
            at = step > 0 ? cameFrom[step][at] : 0;
        }
        return path;
    }
}
