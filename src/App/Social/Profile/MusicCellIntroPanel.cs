namespace Vesk.App.Social;

/// <summary>Tells what music cells are.</summary>
public sealed class MusicCellIntroPanel : Component
{
    public static Node getClone(Node parent) =>
        VeskResLoader.LoadAndInstantiate_Base("Prefabs/UI/PopUpPanels/MusicCellIntroPanel", parent);

    protected override void OnCreate() => Node.Require<Button>("_CloseButton").OnClick.Add(Node.Destroy);
}
