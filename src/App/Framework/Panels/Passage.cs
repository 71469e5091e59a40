namespace Vesk.App.Framework;

/// <summary>
/// What is seen while one screen takes over from another: pictures of the old one that lie over the new, which can be used
/// already.
/// </summary>
sealed class Passage : Component
{
    const float BackSeconds = 0.15f;
    const float FadeSeconds = 0.1f;

    // An opening with round corners has to grow beyond the screen to fill it.
    const float Excess = 1.3f;

    // The frame in which a screen was made is long, and would swallow the beginning.
    const float LongestStep = 1 / 30f;

    Action<float> show = _ => { };
    float seconds, time;
    Ease ease;

    Rect Screen => Stage.Root.Rect;

    /// <summary>A thing on the old screen grows until the opening in it fills the whole.</summary>
    public static void Grow(Node views, Node thing, Rect opening, float seconds, Ease ease, bool fades)
    {
        var passage = Over(views);
        var old = passage.Take(views);
        var growing = passage.Take(thing);
        var look = growing.Add<CanvasGroup>();
        var size = Excess * MathF.Max(passage.Screen.Width / opening.Width, passage.Screen.Height / opening.Height);
        passage.Play(seconds, ease, share =>
        {
            var scale = 1 + (size - 1) * share;
            growing.SetScale(scale);
            growing.AnchoredPosition = opening.Center * (1 - share - scale);
            look.Alpha = fades ? passage.time / FadeSeconds : 1;
            old.Active = share < 1;
        });
    }

    /// <summary>A screen shrinks back into the thing from which it grew.</summary>
    public static void Shrink(Node views, Node screen, Rect opening)
    {
        var passage = Over(views);
        var shrinking = passage.Take(screen);
        var size = MathF.Max(opening.Width / passage.Screen.Width, opening.Height / passage.Screen.Height);
        passage.Play(BackSeconds, Ease.InQuad, share =>
        {
            shrinking.SetScale(1 + (size - 1) * share);
            shrinking.AnchoredPosition = opening.Center * share;
        });
    }

    /// <summary>What had arrived on a screen leaves the way it came, and the rest fades.</summary>
    public static void Leave(Node views, Node screen, List<Arrival> arrivals)
    {
        var passage = Over(views);
        var parts = arrivals.ConvertAll(arrival => (Still: passage.Take(arrival.Node), arrival.from));
        arrivals.ForEach(arrival => arrival.Opacity = 0);
        passage.Take(screen).MoveToBack();
        passage.Play(BackSeconds, Ease.InQuad, share =>
        {
            foreach (var (still, from) in parts)
                still.AnchoredPosition = from * share;
            passage.Node.Require<CanvasGroup>().Alpha = 1 - share;
        });
    }

    protected override void Update()
    {
        time += Math.Min(Clock.DeltaTime, LongestStep);
        show(ease.At(time / seconds));
        var look = Node.Require<CanvasGroup>();
        if (time > seconds)
            look.Alpha = Math.Min(look.Alpha, 1 - (time - seconds) / FadeSeconds);
        if (time >= seconds + FadeSeconds)
            Node.Destroy();
    }

    static Passage Over(Node views)
    {
        var layer = views.Parent!.AddChild(nameof(Passage));
        layer.Stretch();
        layer.SiblingIndex = views.SiblingIndex + 1;
        layer.Add<CanvasGroup>();
        return layer.Add<Passage>();
    }

    Node Take(Node seen)
    {
        var still = Node.AddChild("Still").Add<Still>();
        still.Take(seen);
        return still.Node;
    }

    void Play(float seconds, Ease ease, Action<float> show)
    {
        this.seconds = seconds;
        this.ease = ease;
        this.show = show;
        show(0);
    }
}
