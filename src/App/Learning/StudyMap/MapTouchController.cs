/*
 * Reads the touches once a frame and hands them on: one finger pans through MapMoveController, two
 * zoom through MapScaleController, and the wheel arrives by OnScroll. A drag or pinch is announced
 * with MsgBeginUIDrag, which turns the buttons below the map off; MsgEndUIDrag turns them on once
 * no finger is down. Init must come first, and until then input counts as blocked. Each zoom
 * renews the pan limits, since they depend on the scale.
 */
namespace Vesk.App.Learning;

/// <summary>Turns touches and the wheel into pans and zooms of a map, and keeps a pan from counting as a tap.</summary>
public sealed class MapTouchController : VeskElement, IScrollHandler
{
    const float doubleClickRate = 0.2f;
    const float ZoomPerNotch = 1.1f;
    const int NoFinger = -1;

    MapMoveController mapMoveController = null!;
    MapScaleController? mapScaleController;
    /// <summary>
    /// Finger distance at the last pinch step, the divisor for the next zoom factor; 0 means there
    /// is none yet.
    /// </summary>
    float lastDistance;
    Vector2 firstTouch, secondTouch;
    bool isTwoTouch;
    bool isMoving;
    /// <summary>
    /// The one finger allowed to pan. When it lifts after a pinch, the finger left over has another
    /// id and does not drag the map.
    /// </summary>
    int firstFinger = NoFinger;
    /// <summary>
    /// Infinitely long ago, so the very first touch cannot pass for a second tap.
    /// </summary>
    double lastTapTime = double.NegativeInfinity;
    Vector2? doubleTapPlace;
    Vector2 canvasSize;

    static IReadOnlyList<Touch> Touches => Input.Current.Touches;

    float twoTouchDistance => Vector2.Distance(firstTouch, secondTouch);

    bool IsBlocked => mapScaleController is null || app.canvasManager.HasMask() || MessageBox.Instance.IsShow;

    public void Init()
    {
        mapMoveController = Node.Require<MapMoveController>();
        mapScaleController = Node.Require<MapScaleController>();
        canvasSize = app.canvasManager.canvasRtf.Size;
        Listen<MsgBeginUIDrag>(_ => isMoving = true);
        Node["_dragBg"].GetOrAdd<DragSender>();
        // A drag that begins on a button is announced too, and the button is then off, so letting
        // go does not count as a tap on it.
        foreach (var button in Node.GetAllBelow<Button>())
        {
            button.Node.GetOrAdd<DragSender>();
            button.Node.GetOrAdd<DragReceiver>();
        }
    }

    /// <summary>Pans by a distance in screen pixels.</summary>
    public void MoveMap(float dx, float dy)
    {
        // Screen pixels become canvas units: 96 pixels on a screen 1920 wide with a canvas 1280
        // wide give 64.
        var delta = new Vector2(dx, dy) * app.canvasManager.canvasRtf.Size / Stage.Screen.Size;
        mapMoveController.MoveToTargetPosImmediateByDeltaPos(delta.X, delta.Y);
    }

    /// <summary>Zooms by as much as the two fingers have parted since the last step.</summary>
    public void ScaleMap()
    {
        firstTouch = Touches[0].Position;
        secondTouch = Touches[1].Position;
        // Returning before lastDistance is stored keeps a zero from becoming the next divisor.
        if (twoTouchDistance == 0)
            return;
        // Fingers that go from 200 to 220 apart zoom by 1.1.
        if (lastDistance > 0)
            Zoom(twoTouchDistance / lastDistance);
        lastDistance = twoTouchDistance;
    }

    public void OnDoubleClick() => mapMoveController.MoveToOriginPosition();

    public void RecordTwoTouchBeginData()
    {
        firstTouch = Touches[0].Position;
        secondTouch = Touches[1].Position;
        lastDistance = twoTouchDistance;
    }

    public void ResetTwoTouchData()
    {
        firstTouch = Vector2.Zero;
        secondTouch = Vector2.Zero;
    }

    public void OnScroll(PointerEvent e)
    {
        if (IsBlocked)
            return;
        mapMoveController.StopMove();
        // Two notches up give 1.21, one down about 0.91.
        Zoom(MathF.Pow(ZoomPerNotch, e.Scroll.Y));
    }

    protected override void Update()
    {
        FollowWindow();
        if (Touches is [var first, ..] && (first.Phase == TouchPhase.Began || firstFinger == NoFinger))
            firstFinger = Stage.Shared<PointerDispatcher>().IsSpared(first.Id) ? NoFinger : first.Id;
        // A pinch cut off by a mask does not resume afterwards; it takes a new second finger.
        if (IsBlocked)
            isTwoTouch = false;
        else if (Touches is [var only])
            FollowFinger(only);
        else if (Touches is [_, var second, ..])
            FollowPinch(second.Phase);
        // Runs even while input is blocked, so a mask that appears during a drag does not leave
        // the buttons off.
        EndMove();
    }

    // The last finger may lie on a station, which is no tap either.
    void EndMove()
    {
        if (!isMoving || Touches.Any(touch => !touch.IsOver))
            return;
        isMoving = false;
        _ = new MsgEndUIDrag();
    }

    void FollowWindow()
    {
        if (mapScaleController is null || canvasSize == app.canvasManager.canvasRtf.Size)
            return;
        canvasSize = app.canvasManager.canvasRtf.Size;
        // A factor of 1 keeps the zoom but applies the smallest scale and the pan limits of the
        // new canvas size.
        Zoom(1);
    }

    void FollowFinger(Touch touch)
    {
        if (touch.Id != firstFinger)
            return;
        if (touch.Phase == TouchPhase.Began)
            OnTouchBegan(touch.Position);
        else if (touch.Delta != Vector2.Zero && !IsTremor(touch.Position))
            MoveMap(touch.Delta.X, touch.Delta.Y);
    }

    void OnTouchBegan(Vector2 place)
    {
        // Must precede OnDoubleClick, whose glide it would otherwise cancel.
        mapMoveController.StopMove();
        doubleTapPlace = Clock.RealTime - lastTapTime < doubleClickRate ? place : null;
        lastTapTime = Clock.RealTime;
        if (doubleTapPlace is not null)
            OnDoubleClick();
    }

    // A hand that slips by a pixel during the second tap must not stop the glide that it has just started.
    bool IsTremor(Vector2 place) =>
        mapMoveController.isAutoMove && doubleTapPlace is { } tap
        && Vector2.Distance(tap, place) < PointerDispatcher.DragThreshold;

    void FollowPinch(TouchPhase second)
    {
        mapMoveController.StopMove();
        if (second == TouchPhase.Began)
        {
            RecordTwoTouchBeginData();
            isTwoTouch = true;
            // Zooming counts as a drag too, so the buttons stay off until all fingers are up.
            _ = new MsgBeginUIDrag();
        }
        else if (second is TouchPhase.Ended or TouchPhase.Canceled)
        {
            ResetTwoTouchData();
            isTwoTouch = false;
        }
        if (isTwoTouch)
            ScaleMap();
    }

    void Zoom(float factor)
    {
        mapScaleController?.ScaleImmediate(factor);
        // After the scaling, because SetLimit reads the new scale and pulls the map back inside.
        mapMoveController.SetLimit();
    }

    /// <summary>Announces the drags that begin on its object.</summary>
    public sealed class DragSender : Component, IBeginDragHandler
    {
        public void OnBeginDrag(PointerEvent e) => _ = new MsgBeginUIDrag();
    }

    /// <summary>Switches its button off while the map is dragged or zoomed.</summary>
    public sealed class DragReceiver : VeskMono
    {
        protected override void OnCreate()
        {
            var button = Node.Require<Button>();
            Listen<MsgBeginUIDrag>(_ => button.Interactable = false);
            Listen<MsgEndUIDrag>(_ => button.Interactable = true);
        }
    }

    public sealed class MsgBeginUIDrag : Message
    {
        public MsgBeginUIDrag() => Publish();
    }

    public sealed class MsgEndUIDrag : Message
    {
        public MsgEndUIDrag() => Publish();
    }
}
