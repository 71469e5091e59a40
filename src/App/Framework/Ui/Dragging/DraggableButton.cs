namespace Vesk.App.Framework;

/// <summary>A button that doesn't fire when it was dragged.</summary>
public sealed class DraggableButton : DragGuard
{
    /// <summary>Replaces the listeners that code has added.</summary>
    public void SetOnClick(Action action) => Node.Require<Button>().OnClick.SafeAddListener(action);
}
