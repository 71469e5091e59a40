namespace Vesk.Scene;

/// <summary>
/// A change over time. It plays from the moment it is made, also while its node is hidden, and dies with the node.
/// </summary>
public abstract class Tween : IWaitable
{
    public const int Forever = -1;

    const double Slack = 1e-6;

    double delay;
    int loops = 1;
    bool yoyo;
    int cycle;
    bool hasBegun;
    Action? onComplete;

    private protected Tween(Node owner)
    {
        Owner = owner;
        owner.Stage.Tweens.Add(this);
    }

    public Node Owner { get; }

    public bool IsPaused { get; private set; }

    /// <summary>Completed or killed.</summary>
    public bool IsDone => IsComplete || IsKilled;

    public bool IsPlaying => !IsDone && !IsPaused;

    public double Elapsed { get; private set; }

    /// <summary>The seconds of one pass, without delay.</summary>
    public abstract double Duration { get; }

    /// <summary>The seconds of all passes, with the delay; infinite for an endless tween.</summary>
    public double TotalDuration => delay + (loops == Forever ? double.PositiveInfinity : Duration * loops);

    internal bool IsComplete { get; private set; }

    internal bool IsKilled { get => field || Owner.IsDestroyed || Sequence?.IsKilled == true; private set; }

    /// <summary>The sequence that moves this tween in place of the stage.</summary>
    internal Sequence? Sequence { get; set; }

    private protected Ease Curve { get; private set; } = Scene.Ease.OutQuad;

    public Tween Ease(Ease ease) => With(() => Curve = ease);

    public Tween Linear() => Ease(Scene.Ease.Linear);

    public Tween Delay(double seconds) => With(() => delay = seconds);

    /// <summary>Plays that many passes; with <paramref name="yoyo"/> every second one runs backwards.</summary>
    public Tween Loop(int count = Forever, bool yoyo = false) =>
        With(() =>
        {
            loops = count < 0 ? Forever : Math.Max(count, 1);
            this.yoyo = yoyo;
        });

    public Tween OnComplete(Action action) => With(() => onComplete += action);

    public Tween Pause() => With(() => IsPaused = true);

    public Tween Play() => With(() => IsPaused = false);

    /// <summary>Ends it where it stands, without completing.</summary>
    public void Kill()
    {
        if (!IsDone)
            IsKilled = true;
    }

    /// <summary>Jumps to the end, with all calls on the way. An endless tween has none and goes on.</summary>
    public void Complete()
    {
        if (loops != Forever)
            GoTo(TotalDuration);
    }

    /// <summary>Puts back the values it began with, and pauses.</summary>
    public Tween Rewind()
    {
        Reset();
        if (Sequence == null)
            Owner.Stage.Tweens.Revive(this);
        return Pause();
    }

    /// <summary>Moves forward to a time that counts from the making of the tween.</summary>
    internal void GoTo(double time)
    {
        if (IsDone)
            return;
        Elapsed = time;
        if (time + Slack < delay)
            return;
        if (!hasBegun)
        {
            hasBegun = true;
            Begin();
        }
        var isOver = time + Slack >= TotalDuration;
        for (var reached = isOver ? loops - 1 : CycleAt(time); cycle < reached && !IsKilled;)
            NextCycle();
        if (IsKilled)
            return;
        ShowInCycle(isOver ? Duration : time - delay - cycle * Duration);
        IsComplete = isOver && hasBegun;
        if (IsComplete && onComplete != null && !IsKilled)
            Owner.Stage.Guard(onComplete, Owner);
    }

    /// <summary>Moves back, for a sequence that runs backwards. Nobody is told.</summary>
    internal void GoBackTo(double time)
    {
        if (!hasBegun || IsKilled || time >= TotalDuration)
            return;
        if (time <= delay)
        {
            Reset();
            return;
        }
        Elapsed = time;
        cycle = CycleAt(time);
        IsComplete = false;
        ShowInCycle(time - delay - cycle * Duration);
    }

    internal void Reset()
    {
        if (hasBegun && !IsKilled)
            ShowStart();
        Elapsed = 0;
        cycle = 0;
        hasBegun = false;
        IsComplete = false;
    }

    private protected virtual void Begin() { }

    /// <summary>Shows the state at a time between 0 and <see cref="Duration"/>.</summary>
    private protected abstract void Show(double time);

    private protected virtual void ShowStart() => Show(0);

    int CycleAt(double time) => Duration > 0 ? (int)((time - delay) / Duration) : 0;

    void NextCycle()
    {
        ShowInCycle(Duration);
        cycle++;
        if (!yoyo && !IsKilled)
            ShowStart();
    }

    void ShowInCycle(double time) => Show(yoyo && cycle % 2 == 1 ? Duration - time : time);

    Tween With(Action change)
    {
        change();
        return this;
    }
}
