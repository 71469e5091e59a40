using Vesk.App.Guidance;

namespace Vesk.App.Store;

/// <summary>What every instrument of the store comes with, and whom to ask about it.</summary>
public sealed class GuitarDetailPanel : VeskElement
{
    public static Node getClone(Node parent)
    {
        var window = VeskResLoader.LoadAndInstantiate_Base("Prefabs/UI/PopUpPanels/DetailPanel", parent);
        window.Add<GuitarDetailPanel>();
        return window;
    }

    protected override void OnCreate()
    {
        Node.Require<Button>("CloseButton").OnClick.Add(Node.Destroy);
        Node["_copyWXIDBtn"].GetOrAdd<CopyTxtBtn>()
            .init(app.userManager.me?.wechat ?? "", Node.Require<Text>("_copyWXIDBtn/Text"), StrRes.GetText("000002"));
    }
}
