namespace Vesk.Scene;

/// <summary>One run of a program: its tree of objects, its clock, and the frame that moves them.</summary>
public sealed partial class Stage : IDisposable
{
    static readonly AsyncLocal<Stage?> current = new();

    readonly Queue<Component> unstarted = new();
    readonly HookList fixedUpdates = new(static component => component.FixedUpdate());
    readonly HookList updates = new(static component => component.Update());
    readonly HookList lateUpdates = new(static component => component.LateUpdate());
    double unsteppedTime;
    bool isPaused;

    /// <summary>Makes an empty stage, which becomes the current one.</summary>
    public Stage(Clock? clock = null, Random? random = null)
    {
        Clock = clock ?? new Clock();
        Random = random ?? new Random();
        MakeCurrent();
        Root = Node.CreateRoot(this);
        Screen = new Screen(Root);
    }

    /// <summary>After the queued actions: the moment to hand out pointer and key events.</summary>
    public event Action? InputPhase;

    /// <summary>After the late updates: the moment to place what layout groups hold.</summary>
    public event Action? LayoutPhase;

    /// <summary>After the layout: the moment to draw.</summary>
    public event Action? DrawPhase;

    /// <summary>The stage of this flow of execution; tasks and threads inherit it.</summary>
    public static Stage Current => current.Value ?? throw new InvalidOperationException("No stage is running here.");

    public static Stage? CurrentOrNull => current.Value;

    public Clock Clock { get; }

    public Random Random { get; }

    public Node Root { get; }

    public Screen Screen { get; }

    public int TargetFrameRate { get; set; } = 60;

    /// <summary>Set by <see cref="Quit"/> and <see cref="Leave"/>; the host ends the run after this frame.</summary>
    public bool QuitRequested { get; private set; }

    /// <summary>The app has ended itself, and can only begin anew.</summary>
    public bool IsOver { get; private set; }

    /// <summary>While true no frame runs. Components are told of each change.</summary>
    public bool IsPaused
    {
        get => isPaused;
        set
        {
            if (isPaused == value)
                return;
            isPaused = value;
            TellAll(component => component.OnPause(value));
        }
    }

    internal RoutineRunner Routines { get; } = new();

    internal TweenRunner Tweens { get; } = new();

    /// <summary>Shared by nested changes of the tree, each of which uses the part above the count it found.</summary>
    internal List<Component> Changing { get; } = [];

    public void MakeCurrent() => current.Value = this;

    public void Quit() => QuitRequested = IsOver = true;

    /// <summary>Somebody closes the app, which could go on as it is.</summary>
    public void Leave() => QuitRequested = true;

    /// <summary>The host lets the run go on after all.</summary>
    public void Stay() => QuitRequested = false;

    /// <summary>Runs one frame, the given time after the last one.</summary>
    public void Step(double seconds)
    {
        if (isPaused)
            return;
        Clock.Advance(seconds);
        Screen.Follow();
        RunPosted();
        RunPhase(InputPhase);
        RunStartHooks();
        for (unsteppedTime += Clock.DeltaTime; unsteppedTime >= Clock.FixedStep - 1e-6; unsteppedTime -= Clock.FixedStep)
            fixedUpdates.Run();
        updates.Run();
        Routines.Run(afterDrawing: false);
        Tweens.Run(Clock.DeltaTime);
        // What was made during this frame starts now, so that it is never drawn half set up.
        RunStartHooks();
        lateUpdates.Run();
        RunPhase(LayoutPhase);
        RunPhase(DrawPhase);
        Routines.Run(afterDrawing: true);
    }

    /// <summary>Runs frames at the target rate for the given time.</summary>
    public void Run(double seconds)
    {
        for (var frames = (int)Math.Round(seconds * TargetFrameRate); frames > 0; frames--)
            Step(1.0 / TargetFrameRate);
    }

    /// <summary>Calls an operation of the first object with that name. Neither has to exist.</summary>
    public void Send(string objectName, string operation, string text) => Root.Search(objectName)?.Send(operation, text);

    /// <summary>Ends the run: components are told, all objects destroyed, shared services disposed.</summary>
    public void Dispose()
    {
        if (Root.IsDestroyed)
            return;
        MakeCurrent();
        TellAll(component => component.OnQuit());
        Root.Destroy();
        DisposeShared();
    }

    internal void Enlist(Component component)
    {
        if (!component.IsStarted)
            unstarted.Enqueue(component);
        var hooks = FrameHooks.Of(component.GetType());
        if (hooks.FixedUpdate)
            fixedUpdates.Add(component);
        if (hooks.Update)
            updates.Add(component);
        if (hooks.LateUpdate)
            lateUpdates.Add(component);
    }

    void RunStartHooks()
    {
        while (unstarted.TryDequeue(out var component))
            component.StartOnce();
    }

    void RunPhase(Action? phase)
    {
        foreach (var action in Delegate.EnumerateInvocationList(phase))
            Guard(action);
    }

    void TellAll(Action<Component> tell)
    {
        foreach (var component in Root.GetAllBelow<Component>())
        {
            if (component.IsCreated && !component.IsDestroyed && component.Node.ActiveInHierarchy)
                component.Guard(tell);
        }
    }
}
