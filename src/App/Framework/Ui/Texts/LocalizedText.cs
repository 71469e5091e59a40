namespace Vesk.App.Framework;

/// <summary>
/// Fills the text on its object from the text table, for objects made by code or scripts. A template writes the id as its text.
/// </summary>
public sealed class LocalizedText : Component
{
    public string? strId;

    protected override void OnCreate() => Node.Get<Text>()?.Value = StrRes.GetText(strId);
}
