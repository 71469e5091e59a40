namespace Vesk.App.Framework;

/// <summary>Shows the button on its object while the field around it has text. A tap empties the field.</summary>
public sealed class ClearButton : Component
{
    protected override void OnStart()
    {
        var field = Node.GetAbove<InputField>()!;
        var button = Node["Key"];
        field.OnValueChanged.Add(text => button.Active = text != "");
        button.Require<Button>().OnClick.Add(() => field.Text = "");
    }
}
