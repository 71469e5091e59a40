using System.Globalization;
using Vesk.App.Learning;

namespace Vesk.App.Store;

/// <summary>
/// The older gift bag, an instrument case. Open, it offers what the learner doesn't own yet. Packed, its lid shows the course, or
/// the event of the week.
/// </summary>
public sealed class OldGiftBagPanel : Panel
{
    const string DurationLog = "PackagePurchasePanelDuration";

    public Node _BeforePurchase = null!;
    public Toggle _CourseToggleBP = null!;
    public Toggle _GuitarToggleBP = null!;
    public GiftBagProduct _CourseContentBP = null!;
    public GiftBagProduct _GuitarContentBP = null!;
    public Node _AfterPurchase = null!;
    public Toggle _ProductsToggleAP = null!;
    public Toggle _PromotionToggleAP = null!;
    public RawImage promotionPicture = null!;

    string? logId;

    /// <summary>From where the learner came; null until someone has said so.</summary>
    public static string? FromPage { get => Stage.Current.Shared<Entry>().Page; set => Stage.Current.Shared<Entry>().Page = value; }

    public override void OnOpen()
    {
        app.userManager.SetUserNavigationProgress(NavigationProgressDefine.studyMapGift);
        LogSender.Send_Navigation("GiftNavigation");
        var visit = new LogRequest(DurationLog);
        visit.set("context", FromPage);
        visit.BeginDuration(id => logId = id);
        new Http_ListAllProducts { userId = ServerInterface.getUserId(), couponCode = GlobalData.couponCode }.Send(OnGetListAllProducts);
    }

    public override void OnClose()
    {
        if (FromPage is not null)
            new LogRequest(DurationLog).set("context", FromPage).set("logId", logId).send();
    }

    void OnGetListAllProducts(Json_ListAllProducts data)
    {
        if (IsDestroyed)
            return;
        var owned = data.package.products.FindAll(product => product.orderInfo is not null);
        (_BeforePurchase.Active, _AfterPurchase.Active) = (owned.Count == 0, owned.Count > 0);
        if (owned.Count == 0)
            ShowOffers(data);
        else
            ShowOwned(owned, data);
    }

    void ShowOffers(Json_ListAllProducts data)
    {
        var offers = data.discountedPackage.products is { Count: > 0 } discounted && HasDiscount() ? discounted : data.package.products;
        _CourseToggleBP.Node.Active = offers.Count > 0;
        _GuitarToggleBP.Node.Active = offers.Count > 1 && data.showInstrumentPackage && AppConst.IsRegion_CN;
        if (offers.Count == 0)
            return;
        _CourseContentBP.Init(offers[0]);
        if (offers.Count > 1)
            _GuitarContentBP.Init(offers[1]);
        _CourseToggleBP.IsOn = true;
    }

    void ShowOwned(List<Json_giftBagProduct> owned, Json_ListAllProducts data)
    {
        Node.Require<Text>("OwnedNames").Value = string.Join('\n', owned.Select(product => product.name));
        var promotion = data.normalPromotion.GetPromotionPayloadByChannel();
        var hasPromotion = GlobalData.showPromotions && promotion is not null && IsOn(promotion);
        _ProductsToggleAP.Node.Active = true;
        _PromotionToggleAP.Node.Active = hasPromotion;
        (hasPromotion ? _PromotionToggleAP : _ProductsToggleAP).IsOn = true;
        if (!hasPromotion)
            return;
        _PromotionToggleAP.Node.Require<Text>("Text").Value = promotion!.tabTitle;
        WebPictures.Load(promotion.imageAfterPurchase, picture =>
        {
            if (!IsDestroyed)
                promotionPicture.Texture = picture;
        });
    }

    static bool HasDiscount() => GlobalData.giftOnSaleType switch
    {
        "inAppGuitarAndUkulelePurchaseDiscount" => true,
        "inAppGuitarPurchaseDiscount" => GlobalData.IsGuitar,
        "inAppUkulelePurchaseDiscount" => GlobalData.IsUkulele,
        _ => false,
    };

    /// <summary>By the server's clock, the first and the last moment included.</summary>
    static bool IsOn(Json_normalPromotionPayload promotion) => ServerText.Flag(promotion.eligible)
        && TimeOf(promotion.currentDate) is { } now && TimeOf(promotion.startDate) <= now && now <= TimeOf(promotion.endDate);

    static DateTimeOffset? TimeOf(string text) =>
        DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, out var time) ? time : null;

    sealed class Entry
    {
        public string? Page { get; set; }
    }
}
