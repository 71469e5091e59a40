namespace Vesk.Scene;

/// <summary>
/// An event of a component. Operations bound by the template come first and are kept apart from listeners added in code.
/// A listener that throws is reported, and the others still run.
/// </summary>
public abstract class SignalBase
{
    /// <summary>An operation of a component; without arguments of its own it gets the event's value, if it takes one.</summary>
    public sealed record Binding(Component Target, string Operation, object?[] Arguments);

    public IReadOnlyList<Binding> Bindings { get; private set; } = [];

    // Replaced, never changed, so that listeners may come and go while the event is raised.
    private protected Delegate[] Listeners { get; private set; } = [];

    public bool HasListeners => Bindings.Count + Listeners.Length > 0;

    public void Bind(Component target, string operation, params object?[] arguments) =>
        Bindings = [.. Bindings, new Binding(target, operation, arguments)];

    /// <summary>Removes the listeners added in code.</summary>
    public void Clear() => Listeners = [];

    private protected void Listen(Delegate listener) => Listeners = [.. Listeners, listener];

    private protected void Forget(Delegate listener) => Listeners = Array.FindAll(Listeners, other => !other.Equals(listener));

    private protected void CallBindings(Component source, params object?[] value)
    {
        foreach (var (target, operation, arguments) in Bindings)
        {
            if (!target.IsDestroyed)
                source.Stage.Guard(() => target.Call(operation, arguments.Length > 0 ? arguments : value), source.Node);
        }
    }
}

/// <inheritdoc/>
public sealed class Signal : SignalBase
{
    public void Add(Action listener) => Listen(listener);

    public void Remove(Action listener) => Forget(listener);

    public void Raise(Component source)
    {
        if (Bindings.Count > 0)
            CallBindings(source);
        foreach (var listener in Listeners)
            source.Stage.Guard((Action)listener, source.Node);
    }
}

/// <inheritdoc/>
public sealed class Signal<T> : SignalBase
{
    public void Add(Action<T> listener) => Listen(listener);

    public void Remove(Action<T> listener) => Forget(listener);

    public void Raise(Component source, T value)
    {
        if (Bindings.Count > 0)
            CallBindings(source, [value]);
        foreach (var listener in Listeners)
            source.Stage.Guard((Action<T>)listener, value, source.Node);
    }
}
