namespace Vesk.Scene;

// What would otherwise be static state lives here, so that runs can follow each other or share a process.
public sealed partial class Stage
{
    readonly Dictionary<Type, object> services = [];
    readonly List<IDisposable> owned = [];
    readonly Dictionary<Type, List<Component>> living = [];

    /// <summary>This run's one object of the type: made on first use, disposed with the stage.</summary>
    public T Shared<T>() where T : class, new()
    {
        lock (services)
        {
            if (services.TryGetValue(typeof(T), out var known))
                return (T)known;
            var made = new T();
            services[typeof(T)] = made;
            if (made is IDisposable disposable)
                owned.Add(disposable);
            return made;
        }
    }

    /// <summary>Offers a device or service to this run. It stays the giver's to dispose.</summary>
    public T Provide<T>(T service) where T : class
    {
        lock (services)
            services[typeof(T)] = service;
        return service;
    }

    public T Get<T>() where T : class =>
        TryGet<T>() ?? throw new InvalidOperationException($"The host provides no {typeof(T).Name}.");

    public T? TryGet<T>() where T : class
    {
        lock (services)
            return (T?)services.GetValueOrDefault(typeof(T));
    }

    /// <summary>The youngest component of the type that was created and not yet destroyed.</summary>
    public T? Live<T>() where T : Component => living.GetValueOrDefault(typeof(T)) is [.., var youngest] ? (T)youngest : null;

    internal void SetLiving(Component component, bool isLiving)
    {
        for (var type = component.GetType(); type != typeof(Component); type = type.BaseType!)
        {
            if (!living.TryGetValue(type, out var components))
                living[type] = components = [];
            if (isLiving)
                components.Add(component);
            else
                components.RemoveAt(components.LastIndexOf(component));
        }
    }

    void DisposeShared()
    {
        for (var i = owned.Count - 1; i >= 0; i--)
            Guard(owned[i].Dispose);
    }
}
