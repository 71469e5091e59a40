namespace Vesk.App.Framework;

/// <summary>Keeps the button on its object from firing at the end of a drag, however many fingers are on it.</summary>
public abstract class DragGuard : Component, IBeginDragHandler, IEndDragHandler
{
    readonly HashSet<int> dragging = [];
    Button? suspended;

    public virtual void OnBeginDrag(PointerEvent e)
    {
        dragging.Add(e.Id);
        if (Node.Get<Button>() is not { Interactable: true } button)
            return;
        button.Interactable = false;
        button.HidesDisabledLook = true;
        suspended = button;
    }

    public virtual void OnEndDrag(PointerEvent e) => dragging.Remove(e.Id);

    // The last finger may only lie there, which is no tap either.
    protected override void Update()
    {
        if (suspended is not null && dragging.Count == 0 && !Input.Current.Touches.Any(LiesHere))
            Resume();
    }

    protected override void OnDisable() => Resume();

    bool LiesHere(Touch touch) => !touch.IsOver && Node.Contains(Stage.Screen.ToWorld(touch.Position));

    void Resume()
    {
        if (suspended is not null)
        {
            suspended.Interactable = true;
            suspended.HidesDisabledLook = false;
        }
        suspended = null;
        dragging.Clear();
    }
}
