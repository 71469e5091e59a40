using System.Collections;

namespace Vesk.App.Worlds;

/// <summary>
/// Takes the drags on a section of the song book. Those that begin sideways move the section's strip, all others the page.
/// </summary>
public abstract class SongBookDrag : VeskElement, IDragMsgReceiver, IDragTarget, IScrollHandler
{
    const float Threshold = 10;
    const float LeastGive = 0.05f;
    const float MostBeyondEnd = 200;
    const float WheelStep = 270;

    /// <summary>The strip begins anew after its end, if it has enough records.</summary>
    public bool needEffect;

    public int itemLimitNumber;

    /// <summary>The strip.</summary>
    public SongBookContentEffect myContent = null!;

    protected IPooledStrip? strip;

    Tool_ScrollView page = null!;
    bool? isUpAndDown;
    double lastGlide = double.NegativeInfinity;
    DragSpeed hand;
    float knownWidth;
    WheelTravel wheel;

    /// <summary>The most that one event moves the strip.</summary>
    protected virtual float LongestStep => 300;

    protected Node firstContent => myContent.Node;

    /// <summary>How far the strip may go to the left.</summary>
    float limitLeft => Math.Max(0, firstContent.Width - Node.Width);

    /// <summary>How far the strip is beyond its end, or (negative) its beginning.</summary>
    float Beyond => -firstContent.X - Math.Clamp(-firstContent.X, 0, limitLeft);

    public bool NeedLoop() => needEffect && limitLeft > 0 && strip?.RecordCount >= itemLimitNumber;

    /// <summary>Moves the strip back to its first cards.</summary>
    public void ReturnToBeginning()
    {
        StopAllRoutines();
        wheel.Rest = new(-firstContent.X, 0);
    }

    public void OnPointerDonw(PointerEvent e) => page.OnPointerDonw(e);

    /// <summary>A press catches the page and the strip. Where one of them glides, it clicks nothing.</summary>
    public void OnDragPossible(PointerEvent e)
    {
        page.OnDragPossible(e);
        if (Clock.Time - lastGlide < Tool_ScrollView.CatchSeconds)
            e.CancelClick();
        StopAllRoutines();
        wheel = default;
    }

    public void OnBeginDrag(PointerEvent e)
    {
        page.OnBeginDrag(e);
        StopAllRoutines();
        hand = new(Clock);
        isUpAndDown = null;
    }

    public void OnDrag(PointerEvent e)
    {
        var way = Vector2.Abs(e.Position - e.PressPosition);
        isUpAndDown ??= way.Y > way.X;
        if (isUpAndDown.Value)
            page.OnDrag(e);
        else
            MoveContent(e.WorldDelta);
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (isUpAndDown != false)
        {
            page.OnEndDrag(e);
            return;
        }
        Tool_ScrollView.stopCorDrag = false;
        if (Beyond != 0)
            CheckSelfContentLimit();
        else
            StartRoutine(Glide(hand.Value));
    }

    public void OnScroll(PointerEvent e)
    {
        if (Math.Abs(e.Scroll.X) <= Math.Abs(e.Scroll.Y))
        {
            page.OnScroll(e);
            return;
        }
        StopAllRoutines();
        wheel.Rest += new Vector2(-e.Scroll.X * WheelStep, 0);
    }

    protected abstract void ChildAwake();

    /// <summary>The strip has moved.</summary>
    protected virtual void PoolCheck() => strip?.CheckLimitSetItemRect();

    protected override void OnCreate()
    {
        page = Node.GetAbove<Tool_ScrollView>()!;
        Node.GetOrAdd<DragMsgSender>().setTarget(this);
        ChildAwake();
    }

    protected override void Update()
    {
        if (Tool_ScrollView.stopCorDrag)
        {
            StopAllRoutines();
            wheel = default;
        }
        else if (wheel.Rest != default)
        {
            MoveWithinLimits(wheel.Step(Clock.DeltaTime).X);
        }
        if (knownWidth == Node.Width)
            return;
        knownWidth = Node.Width;
        foreach (var each in Node.Components.OfType<IPooledStrip>())
            each.SetLayout();
        firstContent.X = Math.Clamp(firstContent.X, -limitLeft, 0);
        PoolCheck();
    }

    void MoveContent(Vector2 delta)
    {
        var step = Math.Clamp(delta.X, -LongestStep, LongestStep);
        hand.Add(delta.X);
        var resistance = 100 * Math.Abs(Beyond) / Math.Max(1, firstContent.Width);
        var x = firstContent.X + step * (resistance <= 1 ? 1 - resistance : LeastGive);
        firstContent.X = Math.Max(x, -limitLeft - MostBeyondEnd);
        PoolCheck();
    }

    // Pulled beyond its end, an endless strip tells so and goes on; at its beginning it is as long as at first.
    void CheckSelfContentLimit()
    {
        var isAtEnd = Beyond > 0;
        firstContent.X = isAtEnd ? -limitLeft : 0;
        if (!isAtEnd)
        {
            strip?.ResetContentSize();
        }
        else if (NeedLoop())
        {
            myContent.ShowLastHint();
            strip?.ExtensionContentSize();
        }
        PoolCheck();
    }

    IEnumerator Glide(float speed)
    {
        while (Math.Abs(speed) > Threshold)
        {
            var before = firstContent.X;
            MoveWithinLimits(Tool_ScrollView.Slow(ref speed, Clock));
            if (firstContent.X != before)
                lastGlide = Clock.Time;
            yield return null;
        }
    }

    void MoveWithinLimits(float way)
    {
        firstContent.X = Math.Clamp(firstContent.X + way, -limitLeft, 0);
        PoolCheck();
    }
}
