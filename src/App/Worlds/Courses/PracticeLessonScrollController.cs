namespace Vesk.App.Worlds;

/// <summary>Moves a column of lessons, which always comes to rest with one of them in the focus frame.</summary>
public class PracticeLessonScrollController : VeskElement, IDragMsgReceiver, IPointerUpHandler
{
    const float DragFactor = 1.5f;
    const float MoveSeconds = 0.2f;
    const float SnapSeconds = 0.1f;
    const float FadeSeconds = 0.1f;
    const float OpenScale = 1.04f;

    public Node _contentT = null!;
    public CanvasGroup _focusFrame = null!;

    /// <summary>How far the column follows the pointer beyond its ends.</summary>
    public float limitlength = 200;

    CourseListPanel panel = null!;
    float firstPos;

    /// <summary>The place of the lesson in the frame.</summary>
    public int Focused { get; private set; }

    public float RowHeight { get; private set; } = 1;

    /// <summary>How far the column has moved up since its first row stood in the frame.</summary>
    public float Way => _contentT.Y - firstPos;

    int LastRow => panel.itemList.Count - 1;

    public void Init(CourseListPanel panel, int start)
    {
        this.panel = panel;
        if (LastRow < 0)
            return;
        Layout.Rebuild(_contentT);
        firstPos = _contentT.Y;
        RowHeight = _contentT[0].Height + _contentT.Require<VerticalLayoutGroup>().Spacing;
        Node.GetAllBelow<DragMsgSender>().ForEach(sender => sender.setTarget(this));
        Node.GetOrAdd<WheelSteps>().OnStep.Add(step => MoveByLessonOrder(Focused + step));
        panel.itemList[start].PlayStarAnim();
        MoveByLessonOrder(start);
    }

    /// <param name="order">The place in the column.</param>
    public void MoveByLessonOrder(int order) => Settle(order, MoveSeconds);

    public void OnPointerDonw(PointerEvent e) => Open(true);

    public void OnPointerUp(PointerEvent e)
    {
        if (!e.IsDragging)
            Open(false);
    }

    public void OnBeginDrag(PointerEvent e) => _contentT.KillTweens();

    public void OnDrag(PointerEvent e)
    {
        if (Way >= -limitlength && Way <= LastRow * RowHeight + limitlength)
            _contentT.Y += DragFactor * e.WorldDelta.Y;
    }

    public void OnEndDrag(PointerEvent e) => Settle((int)MathF.Floor(Way / RowHeight + 0.5f), SnapSeconds);

    /// <summary>The frame lets go of its row while the column moves, and closes again on the next one.</summary>
    protected virtual void Open(bool isOpen)
    {
        _focusFrame.TweenAlpha(isOpen ? 0 : 1, FadeSeconds);
        _focusFrame.Node.TweenScale(isOpen ? OpenScale : 1, FadeSeconds);
    }

    void Settle(int row, float seconds)
    {
        Focused = Math.Clamp(row, 0, LastRow);
        _contentT.TweenY(firstPos + Focused * RowHeight, seconds).OnComplete(() =>
        {
            Open(false);
            panel.onFocusItem(Focused);
        });
    }
}
