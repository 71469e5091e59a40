/*
 * Grows a circle by scaling its node. StartZoom sets the target and delay, Update advances the
 * current phase each frame, and StopZoom lets a visible ring swell briefly before it hides. Draw
 * works back from the node's scale.
 */
namespace Vesk.App.Practice;

/// <summary>The ring that one string throws from the ball when it is hit.</summary>
public sealed class NoteBallRing : Graphic
{
    const float originSize = 150;
    const float LineWidth = 5;
    const float Strength = 0.5f;
    const int StopFrames = 3;
    const float StopGrowth = 0.5f;

    IRollSession? session;
    Phase phase;

    float targetScale;
    float duration;
    /// <summary>
    /// Negative while the delay runs, which keeps the ring hidden and its scale at 1.
    /// </summary>
    float elapsed;
    float stopScale;
    int stopFrame;

    public NoteBallRing() => CatchesPointer = false;

    enum Phase { Hidden, Zooming, Stopping }

    public bool IsShowing => phase != Phase.Hidden && elapsed >= 0;

    protected override bool IsInvisible => !IsShowing;

    public void StartZoom(Color color, float maxWidth, float time, float delayTime)
    {
        Color = color;
        phase = Phase.Zooming;
        targetScale = maxWidth / originSize;
        duration = time;
        elapsed = -delayTime;
        Node.SetScale(1);
    }

    public void StopZoom()
    {
        // A ring already stopping ignores further calls, so its ending does not restart. One still
        // waiting hides at once.
        if (phase == Phase.Zooming)
        {
            phase = IsShowing ? Phase.Stopping : Phase.Hidden;
            stopScale = Node.Scale.X;
            stopFrame = 0;
        }
    }

    public void Disable() => phase = Phase.Hidden;

    protected override void OnCreate()
    {
        Node.Size = new Vector2(originSize);
        session = Node.GetAbove<IRollSession>();
    }

    protected override void Update()
    {
        // Stopping takes the ring to about 1.17, 1.33 and 1.5 times its size, holds one more
        // frame, then hides it.
        if (phase == Phase.Zooming)
            Zoom();
        else if (phase == Phase.Stopping && ++stopFrame <= StopFrames + 1)
            Node.SetScale(stopScale * (1 + StopGrowth * Math.Min(stopFrame, StopFrames) / StopFrames));
        else
            Disable();
    }

    /// <summary>The line keeps its width and fades as the ring grows.</summary>
    protected override void Draw(Painter painter)
    {
        // At scale 2 the line is drawn 2.5 wide, which the node's scale brings back to 5.
        var scale = Node.Scale.X;
        painter.Circle(default, originSize / 2, Color.WithAlpha(Strength / scale), LineWidth / scale);
    }

    void Zoom()
    {
        if (elapsed < duration)
        {
            elapsed += Clock.DeltaTime;
            Node.SetScale(float.Lerp(1, targetScale, Math.Clamp(elapsed / duration, 0, 1)));
        }
        else if (session?.IsPlaying() == true)
        {
            // Past its time the ring keeps growing until it is stopped, but only while the song
            // plays.
            Node.SetScale(Node.Scale.X + 2 * Clock.DeltaTime);
        }
    }
}
