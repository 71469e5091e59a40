namespace Vesk.Scene;

/// <summary>A control that reports clicks.</summary>
public class Button : Control, IPointerClickHandler
{
    public Signal OnClick { get; } = new();

    /// <summary>Runs the listeners, whether or not a person could click now.</summary>
    public void Click() => OnClick.Raise(this);

    /// <summary>Runs the listeners only if a person could click now.</summary>
    public void Press()
    {
        var pointer = Stage.Shared<PointerDispatcher>();
        if (pointer.IsTooSoonFor(Node))
        {
            // The field that Enter was pressed in stays focused, so that it can be pressed again.
            pointer.Selected?.Get<InputField>()?.Focus();
        }
        else if (IsInteractable)
        {
            Click();
        }
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (IsInteractable)
            Click();
    }
}
