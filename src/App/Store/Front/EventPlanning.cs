namespace Vesk.App.Store;

/// <summary>
/// The tab with this week's event: a picture from the server, the time that is left, and the way to the courses.
/// </summary>
public sealed class EventPlanning : VeskElement
{
    const float ScrollSeconds = 0.4f;

    /// <summary>A drag over a larger share of the page turns it.</summary>
    const float LeastDrag = 0.15f;

    public Node campaign = null!;
    public Node campaignButton = null!;
    public ScrollView pages = null!;

    bool isAtCampaign;
    bool wasDragged;

    GiftBagPanel Store => Node.GetAbove<GiftBagPanel>()!;

    /// <param name="hasCampaign">The musicality course can still be earned with friends.</param>
    public void Init(Json_normalPromotion normalPromotion, bool hasCampaign)
    {
        campaign.Active = campaignButton.Active = pages.Enabled = hasCampaign;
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

    public void ShowCampaign() => ShowPage(true);

    public void SendLog() =>
        new LogRequest("ClickPackagePurchasePanelBtn").set("target", "promotion").set("action", "askForHelp").send();

    public void GetPromotionImage(string address) => PromotionPicture.Load(address, isAfterPurchase: false, picture =>
    {
        if (IsDestroyed)
            return;
        Node.Require<RawImage>("contentImg").Texture = picture;
        Store.DelayHidePreloadImg();
    });

    protected override void OnCreate()
    {
        Stage.Screen.Resized += StayOnPage;
        pages.Node.GetOrAdd<WheelSteps>().OnStep.Add(step =>
        {
            if (pages.Enabled)
                ShowPage(step > 0);
        });
    }

    protected override void OnDestroy() => Stage.Screen.Resized -= StayOnPage;

    // It always comes to rest with one page in view.
    protected override void Update()
    {
        if (wasDragged && !pages.IsDragging)
            ShowPage(pages.VerticalPosition < (isAtCampaign ? LeastDrag : 1 - LeastDrag));
        wasDragged = pages.IsDragging;
    }

    void StayOnPage() => pages.VerticalPosition = isAtCampaign ? 0 : 1;

    void ShowPage(bool isCampaign)
    {
        isAtCampaign = isCampaign;
        Node.TweenProperty(pages, nameof(pages.VerticalPosition), () => pages.VerticalPosition,
            share => pages.VerticalPosition = share, isCampaign ? 0 : 1, ScrollSeconds).Ease(Ease.OutQuad);
    }
}
