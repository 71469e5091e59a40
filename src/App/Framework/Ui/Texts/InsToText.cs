namespace Vesk.App.Framework;

/// <summary>Gives the text on its object the wording for the current instrument, where there is one.</summary>
public sealed class InsToText : Component
{
    public string? guitarId;
    public string? ukuleleId;
    public string? musiacalityId;

    protected override void OnStart()
    {
        var id = GlobalData.IsGuitar ? guitarId
            : GlobalData.IsUkulele ? ukuleleId
            : GlobalData.IsMusicality ? musiacalityId
            : null;
        if (!string.IsNullOrEmpty(id))
            Node.Require<Text>().Value = StrRes.GetText(id);
    }
}
