namespace Vesk.App.Store;

/// <summary>The event of the musicality course: every friend who joins lights a lamp, and all lamps pay for the course.</summary>
public sealed class ShareView : VeskElement
{
    const string CampaignName = "musicality-campaign-202007";

    const float SecondsEachLamp = 0.2f;

    static readonly Vector2 FirstMark = new(31, -48.4f);
    static readonly Color Unlit = Color.Rgb(0xC7B299);
    static readonly Color Lit = Color.Rgb(0xF87828);

    /// <summary>One lamp of the row.</summary>
    public Node shareItem = null!;

    Node Content => Node["ShareContent"];

    public void ShareToFriend() => Register(PlatformType.WeChat);

    public void ShareToMoments() => Register(PlatformType.WeChatMoments);

    public void Redeem() => Send(HttpRequest.Post("campaign/redeemReward"), payload =>
    {
        var store = Node.GetAbove<GiftBagPanel>()!;
        if (payload["result"].AsBool)
        {
            Celebrate(store);
            return;
        }
        // Perhaps only the reply was lost with which they were given the course.
        store.NeedCatalogue(reply =>
        {
            if (!reply.showMusicalityCampaign)
                Celebrate(store);
        });
    });

    public void GetData(JsonTree payload)
    {
        var target = payload["targetConversionNumber"].AsInt;
        var friends = payload["userCampaigns"].Count;
        var row = Content["shareProgress"];
        Content.Require<Text>("bg/targetText").Value = $"{target}";
        for (var i = 0; i < target; i++)
        {
            var mark = shareItem.Clone(row);
            mark.AnchoredPosition = FirstMark + new Vector2(i * row.Width / target, 0);
            var lamp = mark.Require<Image>();
            lamp.Color = Unlit;
            if (i < friends)
                After(i * SecondsEachLamp, () => lamp.Color = Lit);
        }
        shareItem.Active = false;
        Content["getProductBtn"].Active = friends >= target;
        Content["wxShareBtn"].Active = Content["momentsShareBtn"].Active = friends < target;
    }

    protected override void OnStart() => Node.GetAbove<GiftBagPanel>()!.Need(
        Describe(HttpRequest.Get("campaign/getInfoByCampaignName")), reply => GetData(reply["payload"]));

    void Register(PlatformType platform) => Send(HttpRequest.Post("campaign/registerOne"), page =>
        app.socialSdk.ShareWebPage(platform, page["link"].Text, page["title"].Text, page["msg"].Text, page["imgUrl"].Text));

    void Celebrate(GiftBagPanel store)
    {
        store.PopMe();
        app.canvasManager.PushPanel(VeskPanel.BuySuccessPanel);
        BuySuccessPanel.Instance?.SetMusicality();
        _ = new PurchaseMessage();
    }

    static HttpRequest Describe(HttpRequest request) =>
        request.set("userId", ServerInterface.getUserId()).set("campaignName", CampaignName);

    void Send(HttpRequest request, Action<JsonTree> onPayload) => Describe(request).enableMask(true)
        .setOnResponse(reply =>
        {
            if (!IsDestroyed && reply["payload"] is { Exists: true } payload)
                onPayload(payload);
        })
        .send();
}
