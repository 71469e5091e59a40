namespace Vesk.App.Framework;

/// <summary>Hands the press and drag events of its object to callbacks, one for each event.</summary>
public sealed class UIDragEvent : Component,
    IPointerDownHandler, IPointerUpHandler, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    Action? beginDragEvent;
    Action? dragEvent;
    Action? endDragEvent;
    Action? pressDownEvent;
    Action? pressUpEvent;

    public void SetBeginDragEvent(Action? e) => beginDragEvent = e;

    public void SetDragEvent(Action? e) => dragEvent = e;

    public void SetEndDragEvent(Action? e) => endDragEvent = e;

    public void SetPressDownEvent(Action? e) => pressDownEvent = e;

    public void SetPressUpEvent(Action? e) => pressUpEvent = e;

    public void OnBeginDrag(PointerEvent e) => beginDragEvent?.Invoke();

    public void OnDrag(PointerEvent e) => dragEvent?.Invoke();

    public void OnEndDrag(PointerEvent e) => endDragEvent?.Invoke();

    public void OnPointerDown(PointerEvent e) => pressDownEvent?.Invoke();

    public void OnPointerUp(PointerEvent e) => pressUpEvent?.Invoke();
}
