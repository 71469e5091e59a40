namespace Vesk.App.Framework;

/// <summary>A list that scrolls by the drags that its items hand on.</summary>
public interface IDragMsgReceiver
{
    void OnPointerDonw(PointerEvent e);

    void OnBeginDrag(PointerEvent e);

    void OnDrag(PointerEvent e);

    void OnEndDrag(PointerEvent e);
}
