using System.Collections.Concurrent;

namespace Vesk.Scene;

public sealed partial class Stage
{
    readonly ConcurrentDictionary<string, bool> warned = new();

    /// <summary>An exception that the loop caught, with the path of its object. Unheard, it goes to the error stream.</summary>
    public event Action<string, Exception>? Failed;

    /// <summary>Something is missing or damaged, and the run goes on. Unheard, it goes to the error stream.</summary>
    public event Action<string>? Warned;

    public void Report(Exception failure, Node? where = null)
    {
        var path = where?.Path ?? "";
        if (Failed is { } listeners)
            listeners(path, failure);
        else
            Console.Error.WriteLine($"{path}: {failure}");
    }

    /// <summary>Says the same thing only once in a run.</summary>
    public void Warn(string message)
    {
        if (warned.TryAdd(message, true))
            (Warned ?? Console.Error.WriteLine)(message);
    }

    /// <summary>Runs an action; its exception is reported and goes no further.</summary>
    public void Guard(Action action, Node? where = null) => Guard(static action => action(), action, where);

    /// <summary>The same for an action that takes a value, without a closure.</summary>
    public void Guard<T>(Action<T> action, T value, Node? where = null)
    {
        try
        {
            action(value);
        }
        catch (Exception failure)
        {
            Report(failure, where);
        }
    }
}
