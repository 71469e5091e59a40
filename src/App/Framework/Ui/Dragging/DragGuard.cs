namespace Vesk.App.Framework;

/// <summary>Keeps the button on its object from firing at the end of a drag.</summary>
public abstract class DragGuard : Component, IBeginDragHandler, IEndDragHandler
{
    Button? suspended;

    public virtual void OnBeginDrag(PointerEvent e)
    {
        if (Node.Get<Button>() is not { Interactable: true } button)
            return;
        (button.Interactable, button.HidesDisabledLook) = (false, true);
        suspended = button;
    }

    public virtual void OnEndDrag(PointerEvent e) => Resume();

    protected override void OnDisable() => Resume();

    void Resume()
    {
        if (suspended is not null)
            (suspended.Interactable, suspended.HidesDisabledLook) = (true, false);
        suspended = null;
    }
}
