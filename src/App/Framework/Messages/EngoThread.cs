using System.Collections;
using System.Collections.Concurrent;

namespace Vesk.App.Framework;

/// <summary>Takes actions from any thread and runs them on the main thread, in order, in the next frame.</summary>
public sealed class EngoThread : Component
{
    static Queues Pending => Stage.Current.Shared<Queues>();

    /// <summary>Creates the component that runs the queues, unless it exists.</summary>
    public static void initEngoThread() =>
        Pending.Instance ??= Stage.Current.Root.AddChild("MainThreadExecuter").Add<EngoThread>();

    public static void executeInUpdate(Action action) => Add(Pending.Update, action);

    public static void executeInLateUpdate(Action action) => Add(Pending.LateUpdate, action);

    public static void executeInFixedUpdate(Action action) => Add(Pending.FixedUpdate, action);

    public static void executeCoroutine(IEnumerator action)
    {
        if (Pending.Instance is { } instance)
            executeInUpdate(() => instance.StartRoutine(action));
    }

    protected override void Update() => Drain(Pending.Update);

    protected override void LateUpdate() => Drain(Pending.LateUpdate);

    protected override void FixedUpdate() => Drain(Pending.FixedUpdate);

    protected override void OnDisable()
    {
        if (Pending.Instance == this)
            Pending.Instance = null;
    }

    static void Add(ConcurrentQueue<Action> queue, Action action)
    {
        ArgumentNullException.ThrowIfNull(action);
        queue.Enqueue(action);
    }

    // What is added meanwhile waits for the next time.
    static void Drain(ConcurrentQueue<Action> queue)
    {
        for (var left = queue.Count; left > 0 && queue.TryDequeue(out var action); left--)
            Stage.Current.Guard(action);
    }

    sealed class Queues
    {
        public readonly ConcurrentQueue<Action> Update = new();
        public readonly ConcurrentQueue<Action> LateUpdate = new();
        public readonly ConcurrentQueue<Action> FixedUpdate = new();
        public volatile EngoThread? Instance;
    }
}
