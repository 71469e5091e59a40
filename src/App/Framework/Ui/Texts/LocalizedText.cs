namespace Vesk.App.Framework;

/// <summary>Fills the text on its object from the text table.</summary>
public sealed class LocalizedText : Component
{
    public string? strId;

    protected override void OnCreate() => Node.Get<Text>()?.Value = StrRes.GetText(strId);
}
