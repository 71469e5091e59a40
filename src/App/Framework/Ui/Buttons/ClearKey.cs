namespace Vesk.App.Framework;

/// <summary>Shows the key on its object while the field around it has text. A tap empties the field.</summary>
public sealed class ClearKey : Component
{
    protected override void OnStart()
    {
        var field = Node.GetAbove<InputField>()!;
        var key = Node["Key"];
        field.OnValueChanged.Add(text => key.Active = text != "");
        key.Require<Button>().OnClick.Add(() => field.Text = "");
    }
}
