/*
 * Opens with the teacher's contact filled in and the buy button off, and waits for SetMusicality
 * to refresh the profile and turn it on. GlobalData.IsMusicality chooses the texts and where the
 * button leads: to the purchases panel, or to a Lua function that loads the map data. Close skips
 * both and, in the CN region, opens the teacher's panel.
 */
using Vesk.App.Guidance;

namespace Vesk.App.Store;

/// <summary>Celebrates the course that friends have earned, and gives the teacher's contact.</summary>
public sealed class BuySuccessPanel : Panel
{
    Button myBuyBtn = null!;

    /// <summary>
    /// Null while no such panel is live on the current stage, so callers have to check.
    /// </summary>
    public static BuySuccessPanel? Instance => Stage.Current.Live<BuySuccessPanel>();

    public override void OnOpen()
    {
        if (GlobalData.IsMusicality)
            Node.Require<Text>("tipText01").Value = StrRes.GetText("995504");
        GlobalData.ToTeacherQR = true;
        // Without a user or a contact, both the label and the copy button get an empty text.
        var wechat = app.userManager.me?.wechat ?? "";
        Node.Require<Text>("bgImage/right/copyId").Value = wechat;
        Node["bgImage/right/copyBtn"].GetOrAdd<CopyTxtBtn>()
            .init(wechat, Node.Require<Text>("copyText"), StrRes.GetText("000002"));
        myBuyBtn = Node.Require<Button>("bgImage/myBuyButton");
        // Stays off until SetMusicality has its answer, so opening the panel isn't enough to make
        // the button work.
        myBuyBtn.Interactable = false;
    }

    public override void OnClose()
    {
    }

    /// <summary>Reads the profile anew, and only then leads to what was bought; from an instrument, to its lessons.</summary>
    public void SetMusicality() => app.userManager.RefreshUserProfile(() =>
    {
        // The panel may have been closed while the profile was loading.
        if (IsDestroyed)
            return;
        myBuyBtn.Interactable = true;
        if (GlobalData.IsMusicality)
        {
            Node.Require<Text>("purchasedDetailText").Value = "";
            Node.Require<Text>("purchasedHintText").Value = StrRes.GetText("995505");
        }
        else
        {
            myBuyBtn.Node.Require<Text>("Text").Value = StrRes.GetText("300305");
        }
    });

    public void OnClickMyBuyBtn()
    {
        app.audioManager.PlaySFXOnClickFunItem();
        PopMe();
        if (GlobalData.IsMusicality)
        {
            app.canvasManager.PushPanel(VeskPanel.NewPurchaseAfterPanel);
            return;
        }
        LuaUtils.CallGlobal("LoadMusicalityMapData");
    }

    public void Close()
    {
        app.audioManager.PlaySFXOnClickFunItem();
        PopMe();
        if (AppConst.IsRegion_CN)
            app.canvasManager.PushPanel(VeskPanel.AddTeacherQRPanel);
    }
}
