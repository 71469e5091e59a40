using System.Numerics;

namespace Vesk.Scene;

/// <summary>Turns each frame's touches and wheel into events for the objects under them, and keeps the selection.</summary>
public sealed class PointerDispatcher
{
    /// <summary>In canvas units.</summary>
    public const float DragThreshold = 10;

    // As long as desktops let a double click take, and how far apart a finger may come down meanwhile, in canvas units.
    const double DoubleClickSeconds = 0.5;
    const float DoubleClickReach = 40;

    // What has only moved aside, like a page that was turned, may sooner be followed by what has taken its place.
    const double PageTurnSeconds = 0.35;

    const double RestSeconds = 0.5;

    // Objects also come and go under a mouse that stands still, but that needn't be noticed in the very frame.
    const int FramesBetweenHoverTests = 6;

    readonly Stage stage = Stage.Current;

    // The last one of each finger, also once it has ended.
    readonly Dictionary<int, PointerEvent> presses = [];
    PointerEvent? mouse;
    (Node? Hit, Node? ClickTarget, Vector2 Position, double Time, int Count) lastPress;

    // When the hand last pressed a key or the pointer, or let go of it, whether or not that did anything. Of typing, only Enter
    // and held keys count.
    double lastTouch = double.NegativeInfinity;

    public Node? Selected { get; private set; }

    Screen Screen => stage.Screen;

    public void Select(Node? node)
    {
        if (node == Selected)
            return;
        var former = Selected;
        Selected = node;
        Send<ISelectHandler>(former, handler => handler.OnDeselect());
        if (node == Selected)
            Send<ISelectHandler>(node, handler => handler.OnSelect());
    }

    /// <summary>Whether a click in the middle of the object would reach it.</summary>
    public bool Reaches(Node node) => stage.Shared<Renderer>().HitTest(node.WorldRect.Center)?.Node.IsWithin(node) == true;

    /// <summary>Whether a press there would come too soon to be meant for what is there now. It clicks nothing then.</summary>
    public bool IsHasty(Vector2 position)
    {
        var place = Screen.ToWorld(position);
        return IsTooSoonFor(HitAt(place)) || IsOverhang(place);
    }

    /// <summary>Whether that finger, which is down or leaves in this frame, came too soon, and has pulled nothing since.</summary>
    public bool IsSpared(int id) => presses.TryGetValue(id, out var press) && press.IsSpared;

    /// <summary>Whether that key is the shortcut of a box that covers the selected object.</summary>
    internal bool IsForBoxOverSelected(Key key) => Selected is not null && !Reaches(Selected) && TargetOf(key) is not null;

    /// <summary>False when no object within reach has that key as its shortcut.</summary>
    internal bool ClickByKey(Key key)
    {
        var target = TargetOf(key);
        var isTooSoon = IsTooSoonFor(target);
        NoteTouch();
        if (isTooSoon)
            return true;
        var click = new PointerEvent(Screen, Input.Mouse) { Hit = target, ClickCount = 1 };
        Send<IPointerClickHandler>(target, click, static (handler, e) => handler.OnPointerClick(e));
        return target is not null;
    }

    /// <summary>Whether an answer that can't be taken back would be given there before the hand has rested.</summary>
    internal bool IsTooSoonFor(Node? target)
    {
        if (Nearest<Deliberate>(target)?.Get<Deliberate>() is not { } answer)
            return false;
        var restingSince = Math.Max(lastTouch, answer.Since);
        return stage.Clock.Time - restingSince < RestSeconds;
    }

    internal void NoteTouch() => lastTouch = stage.Clock.Time;

    internal void Dispatch(Input input)
    {
        if (input.MousePosition is { } position)
            FollowMouse(input, position);
        for (var i = 0; i < input.Touches.Count; i++)
            Follow(input.Touches[i]);
    }

    void FollowMouse(Input input, Vector2 position)
    {
        mouse ??= new PointerEvent(Screen, Input.Mouse);
        mouse.Delta = position - mouse.Position;
        mouse.Position = position;
        mouse.Scroll = input.Wheel;
        var isBusy = mouse.Delta != default || input.Wheel != default || input.Touches.Count > 0;
        if (!isBusy && stage.Clock.Frame % FramesBetweenHoverTests != 0)
            return;

        mouse.Hit = HitAt(mouse);
        Hover(mouse, mouse.Hit);
        input.Cursor = Nearest<ICursorSource>(mouse.Hit)?.Get<ICursorSource>()?.Cursor ?? CursorShape.Arrow;
        if (input.Wheel == default)
            return;
        NoteDrag();
        Send<IScrollHandler>(Nearest<IScrollHandler>(mouse.Hit), mouse, static (handler, e) => handler.OnScroll(e));
    }

    void Follow(Touch touch)
    {
        if (touch.Phase == TouchPhase.Began)
        {
            presses[touch.Id] = new PointerEvent(Screen, touch.Id)
            {
                PressPosition = touch.Position,
                SawDrag = presses.Values.Any(press => press.IsDragging),
            };
        }
        if (!presses.TryGetValue(touch.Id, out var e))
            return;

        e.Position = touch.Position;
        e.Delta = touch.Delta;
        if (touch.Id != Input.Mouse)
            Hover(e, HitAt(e));
        if (touch.Phase == TouchPhase.Began)
            Press(e);
        else if (touch.Delta != default)
            Drag(e);
        if (touch.IsOver)
            Release(e, mayClick: touch.Phase == TouchPhase.Ended);
    }

    void Press(PointerEvent e)
    {
        e.IsSpared = IsHasty(e.Position);
        NoteTouch();
        if (!e.IsSpared)
            Begin(e);
    }

    /// <summary>Sends the press to what lies there.</summary>
    void Begin(PointerEvent e)
    {
        var hit = e.Hit = HitAt(e);
        var isRepeat = hit == lastPress.Hit && FollowsLastPress(e.WorldPosition, DoubleClickSeconds);
        e.ClickCount = isRepeat ? lastPress.Count + 1 : 1;
        e.UpTarget = Nearest<IPointerUpHandler>(hit);
        e.ClickTarget = Nearest<IPointerClickHandler>(hit);
        lastPress = (hit, e.ClickTarget, e.Position, stage.Clock.Time, e.ClickCount);
        e.DragTarget = Nearest<IDragTarget>(hit);
        Select(Nearest<ISelectHandler>(hit));
        Send<IPointerDownHandler>(Nearest<IPointerDownHandler>(hit), e, static (handler, e) => handler.OnPointerDown(e));
        Send<IDragTarget>(e.DragTarget, e, static (handler, e) => handler.OnDragPossible(e));
    }

    /// <summary>
    /// Whether a press there would be the second half of a double click, whose first half has already put another thing there.
    /// </summary>
    bool IsOverhang(Vector2 place)
    {
        if (lastPress.ClickTarget is not { } clicked)
            return false;
        var hasGivenWay = ClickTargetAt(place) != clicked && ClickTargetAt(Screen.ToWorld(lastPress.Position)) != clicked;
        return hasGivenWay && FollowsLastPress(place, Reaches(clicked) ? PageTurnSeconds : DoubleClickSeconds);
    }

    bool FollowsLastPress(Vector2 place, double seconds) =>
        stage.Clock.Time - lastPress.Time < seconds
        && Vector2.Distance(place, Screen.ToWorld(lastPress.Position)) < DoubleClickReach;

    void Drag(PointerEvent e)
    {
        // What is pulled further than a double click may slip is meant, though the press came too soon.
        if (e.IsSpared && WayOf(e) >= DoubleClickReach)
            MakeUpFor(e);
        if (e.DragTarget is null)
            return;
        if (!e.IsDragging)
        {
            if (!e.DragsAtOnce && IsWherePressed(e))
                return;
            BeginDrag(e);
        }
        Send<IDragHandler>(e.DragTarget, e, static (handler, e) => handler.OnDrag(e));
    }

    /// <summary>Lets a spared press begin after all, where it was. It may only drag.</summary>
    void MakeUpFor(PointerEvent e)
    {
        e.IsSpared = false;
        var position = e.Position;
        e.Position = e.PressPosition;
        Begin(e);
        e.Position = position;
        e.CancelClick();
    }

    void BeginDrag(PointerEvent e)
    {
        var taker = e.DragTarget;
        while (taker?.Get<IDragTarget>()?.WantsDrag(e) == false)
            taker = Nearest<IDragTarget>(taker.Parent);
        e.DragTarget = taker ?? e.DragTarget;
        e.IsDragging = true;
        NoteDrag();

        // Quick swipes in one place are no double click.
        lastPress.ClickTarget = null;
        Send<IBeginDragHandler>(e.DragTarget, e, static (handler, e) => handler.OnBeginDrag(e));
        if (e.ClickTarget != e.DragTarget)
            e.ClickTarget = null;
        if (e.UpTarget != e.DragTarget)
            EndPress(e);
    }

    void NoteDrag()
    {
        foreach (var press in presses.Values)
            press.SawDrag = true;
    }

    void Release(PointerEvent e, bool mayClick)
    {
        NoteTouch();
        var clicks = mayClick && (e.ClickTarget == Nearest<IPointerClickHandler>(HitAt(e)) || HasSlippedAway(e));
        EndPress(e);
        if (clicks)
            Send<IPointerClickHandler>(e.ClickTarget, e, static (handler, e) => handler.OnPointerClick(e));
        if (e.IsDragging)
            Send<IEndDragHandler>(e.DragTarget, e, static (handler, e) => handler.OnEndDrag(e));
        e.IsDragging = false;
        Hover(e, null);
    }

    /// <summary>Whether the hand kept still, but what it pressed shrank or moved, and could still be clicked.</summary>
    bool HasSlippedAway(PointerEvent e) =>
        e.ClickTarget is { } target && !e.SawDrag && IsWherePressed(e) && Reaches(target);

    bool IsWherePressed(PointerEvent e) => WayOf(e) < DragThreshold;

    /// <summary>How far the pointer is from where it was pressed, in canvas units.</summary>
    float WayOf(PointerEvent e) => Vector2.Distance(e.WorldPosition, Screen.ToWorld(e.PressPosition));

    void EndPress(PointerEvent e)
    {
        Send<IPointerUpHandler>(e.UpTarget, e, static (handler, e) => handler.OnPointerUp(e));
        e.UpTarget = null;
    }

    void Hover(PointerEvent e, Node? hit)
    {
        var target = hit;
        while (target is not null && !Handles<IPointerEnterHandler>(target) && !Handles<IPointerExitHandler>(target))
            target = target.Parent;
        if (target == e.HoverTarget)
            return;
        Send<IPointerExitHandler>(e.HoverTarget, e, static (handler, e) => handler.OnPointerExit(e));
        e.HoverTarget = target;
        Send<IPointerEnterHandler>(target, e, static (handler, e) => handler.OnPointerEnter(e));
    }

    /// <summary>The object within reach that has that key as its shortcut. What belongs to the selected object goes first.</summary>
    Node? TargetOf(Key key) => stage.Root.GetAllBelow<Shortcut>()
        .FindAll(shortcut => shortcut.IsRunning && shortcut.Keys.Contains(key) && Reaches(shortcut.Node))
        .MaxBy(shortcut => Selected is not null && shortcut.Node.IsWithin(Selected))?.Node;

    Node? HitAt(PointerEvent e) => HitAt(e.WorldPosition);

    Node? HitAt(Vector2 place) => stage.Shared<Renderer>().HitTest(place)?.Node;

    Node? ClickTargetAt(Vector2 place) => Nearest<IPointerClickHandler>(HitAt(place));

    static Node? Nearest<T>(Node? node)
    {
        while (node is not null && !Handles<T>(node))
            node = node.Parent;
        return node;
    }

    static bool Handles<T>(Node node)
    {
        for (var i = 0; i < node.Components.Count; i++)
        {
            if (node.Components[i] is T && node.Components[i].IsRunning)
                return true;
        }
        return false;
    }

    void Send<T>(Node? node, PointerEvent e, Action<T, PointerEvent> call) => Send<T>(node, handler => call(handler, e));

    void Send<T>(Node? node, Action<T> call)
    {
        foreach (var component in node?.Components.ToArray() ?? [])
        {
            if (component.IsRunning && component is T handler)
                stage.Guard(() => call(handler), node);
        }
    }
}
