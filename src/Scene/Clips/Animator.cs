namespace Vesk.Scene;

/// <summary>Plays keyframed clips on the objects below it. While it is disabled or hidden, the clip stands still.</summary>
public sealed class Animator : Component
{
    readonly Dictionary<Track, TrackTarget> targets = [];
    bool loops;
    long step;

    public List<Clip> Clips { get; set; } = [];

    /// <summary>The clip that begins whenever the animator is shown or enabled.</summary>
    public string? AutoPlay { get; set; }

    public float Speed { get; set; } = 1;

    /// <summary>A clip has reached its end; never for one that loops.</summary>
    public Signal<string> OnFinished { get; } = new();

    /// <summary>The clip that is playing.</summary>
    public Clip? Current { get; private set; }

    public bool IsPlaying => Current != null;

    /// <summary>Seconds into the current clip.</summary>
    public float Time { get; private set; }

    public float LengthOf(string clip) => Named(clip).Length;

    public bool Has(string clip) => Clips.Exists(candidate => candidate.Name == clip);

    /// <summary>Starts a clip over, looping as the clip itself says.</summary>
    public void Play(string clip) => Play(clip, Named(clip).Loop);

    public void Play(string clip, bool loop)
    {
        Current = Named(clip);
        loops = loop;
        Seek(0);
    }

    /// <summary>Starts the clip that has this trigger or name, if there is one.</summary>
    public void SetTrigger(string trigger)
    {
        if (Clips.Find(clip => (clip.Trigger ?? clip.Name) == trigger) is { } triggered)
            Play(triggered.Name);
    }

    /// <summary>Leaves everything where it stands.</summary>
    public void Stop() => Current = null;

    public void Seek(float time)
    {
        if (Current == null)
            return;
        Time = time;
        step = Clock.SlowStep;
        foreach (var track in Current.Tracks)
        {
            if (!targets.TryGetValue(track, out var target))
                targets[track] = target = new TrackTarget(track, track.Path == "" ? Node : Node[track.Path]);
            target.Show(time);
        }
    }

    protected override void OnEnable()
    {
        if (!string.IsNullOrEmpty(AutoPlay))
            Play(AutoPlay);
    }

    protected internal override void Update()
    {
        if (Current is not { } clip)
            return;
        var time = Time + Clock.DeltaTime * Speed;
        if (loops && clip.Length > 0)
        {
            Time = time % clip.Length;
            if (step != Clock.SlowStep)
                Seek(Time);
            return;
        }
        if (time < clip.Length)
        {
            Seek(time);
            return;
        }
        Seek(clip.Length);
        Stop();
        if (clip.Next != null)
            Play(clip.Next);
        OnFinished.Raise(this, clip.Name);
    }

    Clip Named(string name) =>
        Clips.Find(clip => clip.Name == name) ?? throw new KeyNotFoundException($"{Node.Path} has no clip \"{name}\".");
}
