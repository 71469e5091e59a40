namespace Vesk.Scene;

/// <summary>Behaviour attached to a node. Templates set, and copies keep, its public fields and settable properties.</summary>
public abstract partial class Component
{
    bool enabled = true;

    public Node Node { get; internal set; } = null!;

    public Stage Stage => Node.Stage;

    public Clock Clock => Node.Stage.Clock;

    public bool Enabled
    {
        get => enabled;
        set
        {
            enabled = value;
            if (IsCreated)
                Synchronize();
        }
    }

    /// <summary>Created, enabled, and on an object that is shown.</summary>
    public bool IsRunning { get; private set; }

    public bool IsCreated { get; private set; }

    public bool IsDestroyed { get; private set; }

    internal bool IsStarted { get; private set; }

    /// <summary>Changes with each switching on or off; a hook list drops the entries of earlier turns.</summary>
    internal int Turn { get; private set; }

    /// <summary>Takes this component off its node, which stays.</summary>
    public void Remove()
    {
        End();
        Node.Forget(this);
    }

    /// <summary>Runs once, when the object is first shown; the template's fields are set.</summary>
    protected virtual void OnCreate() { }

    protected virtual void OnEnable() { }

    /// <summary>Runs once, before the first update, after whoever made the object has had its say.</summary>
    protected virtual void OnStart() { }

    protected internal virtual void FixedUpdate() { }

    protected internal virtual void Update() { }

    protected internal virtual void LateUpdate() { }

    /// <summary>The window was minimised (true) or is back (false).</summary>
    protected internal virtual void OnPause(bool paused) { }

    /// <summary>The run ends; everything is still in place.</summary>
    protected internal virtual void OnQuit() { }

    protected virtual void OnDisable() { }

    /// <summary>Runs once, and only if the component was created.</summary>
    protected virtual void OnDestroy() { }

    internal void CreateOnce()
    {
        if (IsCreated || IsDestroyed || !Node.ActiveInHierarchy)
            return;
        IsCreated = true;
        Stage.SetLiving(this, true);
        Guard(static component => component.OnCreate());
    }

    internal void Synchronize()
    {
        if (!Node.ActiveInHierarchy)
            StopAllRoutines();
        var shouldRun = enabled && IsCreated && !IsDestroyed && Node.ActiveInHierarchy;
        if (shouldRun == IsRunning)
            return;
        IsRunning = shouldRun;
        Turn++;
        if (shouldRun)
        {
            Stage.Enlist(this);
            Guard(static component => component.OnEnable());
        }
        else
        {
            Guard(static component => component.OnDisable());
        }
    }

    internal void StartOnce()
    {
        if (IsStarted || !IsRunning)
            return;
        IsStarted = true;
        Guard(static component => component.OnStart());
    }

    internal void End()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        Synchronize();
        if (IsCreated)
        {
            Guard(static component => component.OnDestroy());
            Stage.SetLiving(this, false);
        }
        StopAllRoutines();
        CancelDelayed();
    }

    internal void Guard(Action<Component> hook) => Stage.Guard(hook, this, Node);
}
