namespace Vesk.Scene;

/// <summary>A control that reports clicks.</summary>
public class Button : Control, IPointerClickHandler
{
    public Signal OnClick { get; } = new();

    /// <summary>Runs the listeners, whether or not a person could click now.</summary>
    public void Click() => OnClick.Raise(this);

    public void OnPointerClick(PointerEvent e)
    {
        if (IsInteractable)
            Click();
    }
}
