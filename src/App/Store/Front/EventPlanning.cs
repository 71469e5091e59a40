namespace Vesk.App.Store;

/// <summary>
/// The tab with this week's event: a picture from the server, the time that is left, and the way to the courses.
/// </summary>
public sealed class EventPlanning : VeskElement
{
    GiftBagPanel Store => Node.GetAbove<GiftBagPanel>()!;

    public void Init(Json_normalPromotion normalPromotion)
    {
        if (normalPromotion.GetPromotionPayloadByChannel() is not { } promotion)
            return;
        foreach (var side in new[] { "Background", "Checkmark" })
            Store.Node.Require<Text>($"GiftAndRecharge/EventPlanning/{side}/Label").Value = promotion.tabTitle;
        GetPromotionImage(promotion.image);
        Node.GetBelow<DaoJiShi>()!.ShowTimeOf(promotion);
    }

    public void OnClick()
    {
        new LogRequest("switchPurchaseItemTab").set("target", "promotion").send();
        Store.OpenGift();
        LogSender.Send_PurchaseLeads("点击参加活动");
    }

    public void SendLog() =>
        new LogRequest("ClickPackagePurchasePanelBtn").set("target", "promotion").set("action", "askForHelp").send();

    public void GetPromotionImage(string address) => PromotionPicture.Load(address, isAfterPurchase: false, picture =>
    {
        if (IsDestroyed)
            return;
        Node.Require<RawImage>("contentImg").Texture = picture;
        Store.DelayHidePreloadImg();
    });
}
