using System.Collections;

namespace Vesk.App.Framework;

/// <summary>
/// Scrolls a page whose sections scroll sideways, as the song book's do, and takes the drags that they leave to it. It resists
/// beyond its ends, snaps back, and glides after a fling. All other lists are a <see cref="ScrollView"/>.
/// </summary>
public sealed class Tool_ScrollView : Component, IDragMsgReceiver, IDragTarget, IScrollHandler
{
    /// <summary>Seconds after a glide in which a press was still meant to catch it: no hand reacts faster.</summary>
    public const double CatchSeconds = 0.15;

    const float LeastGive = 0.05f;

    /// <summary>The share of its speed that a fling loses in each sixtieth of a second.</summary>
    const float Friction = 0.1f;

    const float WheelStep = 160;

    public Node contentRect = null!;
    public float threshold = 10;
    public float limitResist = 100;

    float limitTop;
    float dragSpd;
    double lastGlide = double.NegativeInfinity;
    DragSpeed hand;
    bool isOverDragged;
    WheelTravel wheel;

    /// <summary>Set while any scroller of the page is dragged; the others then stop gliding.</summary>
    public static bool stopCorDrag
    {
        get => Stage.Current.Shared<Page>().IsDragged;
        set => Stage.Current.Shared<Page>().IsDragged = value;
    }

    /// <summary>The height of the window as it is now.</summary>
    public float screenHeight => (Stage.Live<CanvasManager>()?.canvasRtf ?? Stage.Root).Height;

    /// <summary>The page was pressed or began to move, which closes whatever floats over it.</summary>
    public Signal OnTouched { get; } = new();

    /// <summary>How far a fling goes in this frame, and what it leaves of the speed, in units a sixtieth of a second.</summary>
    public static float Slow(ref float speed, Clock clock)
    {
        var lost = speed * clock.Share(Friction);
        speed -= lost;

        // In each sixtieth the speed first loses its share, and what is left of it is the way.
        return lost * (1 - Friction) / Friction;
    }

    /// <summary>Takes over a fling, in units a sixtieth of a second.</summary>
    public void StartSmoothDraging(float dragSpd)
    {
        this.dragSpd = dragSpd;
        MeasureLimit();
        RestartRoutine(Glide());
    }

    public void OnPointerDonw(PointerEvent e) => OnTouched.Raise(this);

    /// <summary>A press on a page that glides catches it, and clicks nothing.</summary>
    public void OnDragPossible(PointerEvent e)
    {
        if (Clock.Time - lastGlide < CatchSeconds)
            e.CancelClick();
        StopAllRoutines();
        wheel = default;
    }

    public void OnBeginDrag(PointerEvent e)
    {
        OnTouched.Raise(this);
        MeasureLimit();
        StopAllRoutines();
        hand = new(Clock);
        stopCorDrag = true;
    }

    public void OnDrag(PointerEvent e)
    {
        var y = contentRect.Y;
        isOverDragged = y <= 0 || y >= limitTop;
        var resistance = Math.Abs(y - Limited(y)) * limitResist / Math.Max(1, contentRect.Height);
        var step = e.WorldDelta.Y;
        hand.Add(step);
        contentRect.Y += step * (resistance <= 1 ? 1 - resistance : LeastGive);
    }

    public void OnEndDrag(PointerEvent e)
    {
        stopCorDrag = false;
        contentRect.Y = Limited(contentRect.Y);
        if (!isOverDragged)
            StartSmoothDraging(hand.Value);
    }

    public void OnScroll(PointerEvent e)
    {
        OnTouched.Raise(this);
        MeasureLimit();
        StopAllRoutines();
        wheel.Rest += new Vector2(0, -e.Scroll.Y * WheelStep);
    }

    protected override void OnCreate() => Node.GetOrAdd<DragMsgSender>().setTarget(this);

    protected override void Update()
    {
        if (stopCorDrag)
        {
            StopAllRoutines();
            wheel = default;
        }
        else if (wheel.Rest != default)
        {
            contentRect.Y = Limited(contentRect.Y + wheel.Step(Clock.DeltaTime).Y);
        }
    }

    void MeasureLimit() => limitTop = Math.Max(0, contentRect.Height - screenHeight);

    float Limited(float y) => Math.Clamp(y, 0, limitTop);

    IEnumerator Glide()
    {
        while (Math.Abs(dragSpd) > threshold)
        {
            var before = contentRect.Y;
            contentRect.Y = Limited(before + Slow(ref dragSpd, Clock));
            if (contentRect.Y != before)
                lastGlide = Clock.Time;
            yield return null;
        }
    }

    sealed class Page
    {
        public bool IsDragged;
    }
}
