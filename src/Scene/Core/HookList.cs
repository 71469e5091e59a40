namespace Vesk.Scene;

/// <summary>The components that want one kind of per-frame call, in the order in which they were switched on.</summary>
sealed class HookList(Action<Component> hook)
{
    readonly List<(Component Component, int Turn)> entries = [];

    public void Add(Component component) => entries.Add((component, component.Turn));

    public void Run()
    {
        var count = entries.Count;
        var kept = 0;
        for (var i = 0; i < count; i++)
        {
            var (component, turn) = entries[i];
            if (component.Turn != turn)
                continue;
            entries[kept++] = entries[i];
            if (component.IsStarted)
                component.Guard(hook);
        }
        entries.RemoveRange(kept, count - kept);
    }
}
