namespace Vesk.App.Framework;

/// <summary>Keeps the button on its object from firing at the end of a drag, however many fingers made it.</summary>
public abstract class DragGuard : Component, IBeginDragHandler, IEndDragHandler
{
    readonly HashSet<int> fingers = [];
    Button? suspended;

    public virtual void OnBeginDrag(PointerEvent e)
    {
        fingers.Add(e.Id);
        if (Node.Get<Button>() is not { Interactable: true } button)
            return;
        (button.Interactable, button.HidesDisabledLook) = (false, true);
        suspended = button;
    }

    public virtual void OnEndDrag(PointerEvent e)
    {
        fingers.Remove(e.Id);
        if (fingers.Count == 0)
            Resume();
    }

    protected override void OnDisable() => Resume();

    void Resume()
    {
        fingers.Clear();
        if (suspended is not null)
            (suspended.Interactable, suspended.HidesDisabledLook) = (true, false);
        suspended = null;
    }
}
