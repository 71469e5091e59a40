namespace Vesk.App.Framework;

/// <summary>Makes a button copy the chat id of the learner's assistant.</summary>
public sealed class CopyWiChatId : VeskElement
{
    public Text Label = null!;

    /// <summary>Shows the id, where there is room for it.</summary>
    public Text? wexinID;

    string txt2Copy = "";
    string copiedTxt = "";

    public void CopyId()
    {
        AndroidAgent.CopyToClipboard(txt2Copy);
        Label.Value = copiedTxt;

        if (Stage.Root.Search(nameof(VeskPanel.GiftBagPanel)) is not { } storeFront)
            return;
        LogSender.Send_PurchaseLeads("点击复制ID");
        if (storeFront.Search("_BeforePurchase") is { ActiveInHierarchy: true })
            TallyoSender.Send_Event_Key_Value(TallyoEventID.PurchaseLeads, "Tab1_Course", "复制老师ID");
    }

    protected override void OnCreate()
    {
        txt2Copy = app.userManager.me?.wechat ?? "";
        copiedTxt = StrRes.GetText("300926");
        Node.Require<Button>().OnClick.Add(CopyId);
        wexinID?.Value = txt2Copy;
    }

    protected override void OnStart()
    {
        if (AppConst.IsRegion_CN)
            return;
        Label.Value = "點擊複製微信";
        copiedTxt = "微信已複製";
        Node.Search("Text (1)")?.Get<Text>()?.Value = "禮包相關問題，歡迎加小戴老師詢問\n微信號：";
    }
}
