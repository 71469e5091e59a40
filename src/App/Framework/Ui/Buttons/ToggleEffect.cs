namespace Vesk.App.Framework;

/// <summary>Shows one of two pictures whenever the toggle on its object changes.</summary>
public sealed class ToggleEffect : Component
{
    public Node trueRect = null!;
    public Node falseRect = null!;

    protected override void OnCreate() =>
        Node.Require<Toggle>().OnValueChanged.Add(isOn =>
        {
            trueRect.Active = isOn;
            falseRect.Active = !isOn;
        });
}
