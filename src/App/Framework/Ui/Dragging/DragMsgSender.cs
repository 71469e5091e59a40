namespace Vesk.App.Framework;

/// <summary>Hands an item's presses and drags to its list: a tap clicks the item, a drag only scrolls.</summary>
public sealed class DragMsgSender : DragGuard, IPointerDownHandler, IDragHandler
{
    IDragMsgReceiver? _target;

    public void setTarget(IDragMsgReceiver target) => _target = target;

    public void OnPointerDown(PointerEvent e) => _target?.OnPointerDonw(e);

    public override void OnBeginDrag(PointerEvent e)
    {
        base.OnBeginDrag(e);
        _target?.OnBeginDrag(e);
    }

    public void OnDrag(PointerEvent e) => _target?.OnDrag(e);

    public override void OnEndDrag(PointerEvent e)
    {
        _target?.OnEndDrag(e);
        base.OnEndDrag(e);
    }
}
