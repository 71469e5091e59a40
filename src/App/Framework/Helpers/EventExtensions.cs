namespace Vesk.App.Framework;

/// <summary>Events with a single listener.</summary>
[Scriptable]
public static class EventExtensions
{
    /// <summary>Replaces the listeners that code has added; what the template bound stays.</summary>
    public static void SafeAddListener(this Signal listener, Action func)
    {
        listener.Clear();
        listener.Add(func);
    }
}
