namespace Vesk.App.Framework;

/// <summary>Lets its object come from where it lives whenever it is shown. It works from the first frame on.</summary>
public sealed class Arrival : Pose
{
    // The frame in which a screen was made is long, and would swallow the beginning.
    const float LongestStep = 1 / 30f;
    const float FadeSeconds = 0.1f;

    /// <summary>Where it starts, from its place.</summary>
    public Vector2 from;

    /// <summary>The degrees by which it is turned when it starts.</summary>
    public float fromTurn;

    /// <summary>The size with which it starts, as a share of its own.</summary>
    public Vector2 fromSize = Vector2.One;

    public float delay;
    public float seconds = 0.3f;
    public Ease ease = Ease.OutBack;

    float time;

    /// <summary>Lets it come once more, after new content has taken the place of the old.</summary>
    public void Begin()
    {
        time = -delay - (Stage.Live<CanvasManager>()?.HiddenSeconds ?? 0);
        Show();
    }

    /// <summary>Puts it into its place at once.</summary>
    public void End()
    {
        time = seconds;
        Show();
    }

    protected override void OnEnable() => Begin();

    protected override void Update()
    {
        if (time >= seconds)
            return;
        time += Math.Min(Clock.DeltaTime, LongestStep);
        Show();
    }

    void Show()
    {
        var share = seconds > 0 ? time / seconds : 1;
        var away = 1 - ease.At(share);
        Shift = from * away;
        Tilt = fromTurn * away;
        Stretch = Vector2.One + (fromSize - Vector2.One) * away;
        Opacity = Math.Clamp(Math.Max(share, time / FadeSeconds), 0, 1);
    }
}
