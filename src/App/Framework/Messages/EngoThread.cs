using System.Collections;

namespace Vesk.App.Framework;

/// <summary>Takes actions from any thread and runs them on the main thread, in order, in the next frame.</summary>
public sealed class EngoThread : Component
{
    static Queues Pending => Stage.Current.Shared<Queues>();

    /// <summary>Creates the component that runs the queues, unless it exists.</summary>
    public static void initEngoThread() =>
        Pending.Instance ??= Stage.Current.Root.AddChild("MainThreadExecuter").Add<EngoThread>();

    public static void executeInUpdate(Action action) => Pending.Update.Add(action);

    public static void executeInLateUpdate(Action action) => Pending.LateUpdate.Add(action);

    public static void executeInFixedUpdate(Action action) => Pending.FixedUpdate.Add(action);

    public static void executeCoroutine(IEnumerator action)
    {
        if (Pending.Instance is { } instance)
            executeInUpdate(() => instance.StartRoutine(action));
    }

    protected override void Update() => Pending.Update.Drain();

    protected override void LateUpdate() => Pending.LateUpdate.Drain();

    protected override void FixedUpdate() => Pending.FixedUpdate.Drain();

    protected override void OnDisable()
    {
        if (Pending.Instance == this)
            Pending.Instance = null;
    }

    sealed class Queues
    {
        public readonly ActionQueue Update = new();
        public readonly ActionQueue LateUpdate = new();
        public readonly ActionQueue FixedUpdate = new();
        public volatile EngoThread? Instance;
    }

    sealed class ActionQueue
    {
        readonly Lock gate = new();
        List<Action> waiting = [];
        List<Action> batch = [];
        volatile bool isEmpty = true;

        public void Add(Action action)
        {
            ArgumentNullException.ThrowIfNull(action);
            lock (gate)
            {
                waiting.Add(action);
                isEmpty = false;
            }
        }

        public void Drain()
        {
            if (isEmpty)
                return;
            lock (gate)
            {
                (batch, waiting) = (waiting, batch);
                isEmpty = true;
            }

            foreach (var action in batch)
                Stage.Current.Guard(action);
            batch.Clear();
        }
    }
}
