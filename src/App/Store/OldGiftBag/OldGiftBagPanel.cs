/*
 * Runs the store panel of the gift bag. OnOpen starts the record of the stay and asks for the
 * catalogue, whose answer decides between two halves: offers if nothing is owned, otherwise the
 * owned products with their terms, event and address form. The tabs of the first half decide what
 * BuyOffer and AskForHelp refer to, through the list of offers kept here. OnClose ends the record
 * with the same FromPage.
 */
using System.Globalization;
using Vesk.App.Learning;

namespace Vesk.App.Store;

/// <summary>
/// The older gift bag, an instrument case. Open, it offers what the learner doesn't own yet. Packed, its lid shows the course, or
/// the event of the week.
/// </summary>
public sealed class OldGiftBagPanel : Panel
{
    public Node _BeforePurchase = null!;
    public Toggle _CourseToggleBP = null!;
    public Toggle _GuitarToggleBP = null!;
    public GiftBagProduct _CourseContentBP = null!;
    public GiftBagProduct _GuitarContentBP = null!;
    public GiftBagProduct_ABTest _CourseContentBPABTest = null!;
    public GiftBagProduct_ABTest _GuitarContentBPABTest = null!;
    public Toggle _PromotionToggleBP = null!;
    public RawImage _PromotionContentBP = null!;
    public Node _AfterPurchase = null!;
    public Toggle _ProductsToggleAP = null!;
    public Toggle _PromotionToggleAP = null!;
    public RawImage _PromotionContentAP = null!;
    public Toggle _AddressToggleAP = null!;
    public GiftBagAddress _AddressContentAP = null!;

    readonly GiftBagStay stay = new();

    /// <summary>
    /// The place in the list carries meaning: 0 belongs to the course tab, 1 to the guitar tab. It
    /// stays empty until the catalogue has arrived, and also when the learner owns something.
    /// </summary>
    List<Json_giftBagProduct> offers = [];

    /// <summary>From where the learner came; null until someone has said so.</summary>
    [Scriptable]
    public static string? FromPage { get => Origin.Page; set => Origin.Page = value; }

    /// <summary>
    /// Held by the stage and not by the panel, so that FromPage can be set before a panel exists.
    /// </summary>
    static Entry Origin => Stage.Current.Shared<Entry>();

    /// <summary>
    /// Chooses between the two views of each offer, and outside the CN region also rules out
    /// events.
    /// </summary>
    static bool ShowsFilms => GlobalData.experiment["giftbag"].AsBool;

    public override void OnOpen()
    {
        app.userManager.SetUserNavigationProgress(NavigationProgressDefine.studyMapGift);
        LogSender.Send_Navigation("GiftNavigation");
        stay.Begin(FromPage);
        this.NeedCatalogue(OnGetListAllProducts);
    }

    /// <summary>
    /// Without a FromPage, End sends nothing.
    /// </summary>
    public override void OnClose() => stay.End(FromPage);

    /// <summary>Visitors who leave the gift bag are reminded that their account is bound to nothing yet.</summary>
    public void QuitGiftBagPanel()
    {
        // The panel closes for everyone; only an unbound visitor gets past the next check to the
        // red point on the settings button.
        PopMe();
        if (!app.userManager.IsUnboundVisitor)
            return;
        GlobalData.isShowTopPanelSettingsButton = true;
        foreach (var menu in app.canvasManager.Node.GetAllBelow<MenuWidgetView>())
            menu.RefreshSettingButtonRedPoint();
    }

    public void OnPromitionButtonClick()
    {
        // Taking part in an event means buying the course, so the tap leads to the course tab.
        _CourseToggleBP.IsOn = true;
        GiftBagStay.ReportAction("participate");
    }

    public void OnClickDetails()
    {
        IntrumentDetailPanel.Open(offers[1].instrumentInfo);
        GiftBagStay.ReportAction("instrumentInfo");
    }

    /// <summary>
    /// With the event tab on, the guitar toggle is off, so the course at 0 is what gets bought.
    /// </summary>
    public void BuyOffer() => this.Buy(offers[_GuitarToggleBP.IsOn ? 1 : 0]);

    /// <summary>The assistant's id was copied beside an offer.</summary>
    public void AskForHelp()
    {
        // Beside an event neither toggle is on, offer stays null and nothing is logged.
        var offer = _CourseToggleBP.IsOn ? offers[0] : _GuitarToggleBP.IsOn ? offers[1] : null;
        if (offer is not null)
            new LogRequest("ClickPackagePurchasePanelBtn").set("target", offer.productId).set("action", "askForHelp").send();
    }

    void OnGetListAllProducts(Json_ListAllProducts data)
    {
        // An order is what marks a product as owned. One such product is enough to switch the
        // panel to its second half.
        var owned = data.package.products.FindAll(product => product.orderInfo is not null);
        _BeforePurchase.Active = owned.Count == 0;
        _AfterPurchase.Active = owned.Count > 0;
        if (owned.Count == 0)
            ShowOffers(data);
        else
            ShowOwned(owned, data);
    }

    void ShowOffers(Json_ListAllProducts data)
    {
        offers = data.discountedPackage.products;
        _CourseToggleBP.Node.Active = offers.Count > 0;
        // The second offer needs all four conditions for its tab, yet its content is filled below
        // whenever it exists.
        _GuitarToggleBP.Node.Active = offers.Count > 1 && data.showInstrumentPackage && AppConst.IsRegion_CN
            && !GlobalData.InAppReview;
        var terms = data.scholarshipPromotion;
        if (offers.Count > 0)
            ShowOffer(offers[0], terms, _CourseContentBP, _CourseContentBPABTest, _CourseToggleBP, "礼包-课程礼包");
        if (offers.Count > 1)
            ShowOffer(offers[1], terms, _GuitarContentBP, _GuitarContentBPABTest, _GuitarToggleBP, "礼包-乐器礼包");

        // An event is offered only as long as its end is told.
        var promotion = PromotionOf(data);
        // This state also decides the first tab at the end of the method: the event if it is
        // shown, otherwise the course. Neither is switched on when there are no offers.
        _PromotionToggleBP.Node.Active = promotion is not null && ServerText.Flag(promotion.displayCountdownTimer);
        if (_PromotionToggleBP.Node.Active)
        {
            _PromotionContentBP.Node.GetBelow<DaoJiShi>()!.ShowTimeOf(promotion!);
            ShowPromotion(promotion!, _PromotionToggleBP, _PromotionContentBP, isAfterPurchase: false);
            ReportChoice(_PromotionToggleBP, promotion!.tabTitle, "礼包-活动");
            // Added before the first tab is chosen below, so that this choice can reach it too.
            _PromotionToggleBP.OnValueChanged.Add(ShowCopyButton);
        }
        (_PromotionToggleBP.Node.Active ? _PromotionToggleBP : _CourseToggleBP).IsOn = offers.Count > 0;
    }

    // The button draws the eye beside an event. Elsewhere an event is only looked at.
    void ShowCopyButton(bool isEvent)
    {
        var button = _BeforePurchase["CopyWXID_btn"];
        button.Active = AppConst.IsRegion_CN || !isEvent;
        button.Require<InstrumentDetailEffect>("copyButton/Mark").Enabled = isEvent;
    }

    static void ShowOffer(Json_giftBagProduct offer, Json_scholarshipPromotion terms, GiftBagProduct plain,
        GiftBagProduct_ABTest withFilm, Toggle tab, string name)
    {
        // Both views exist in the panel, so one has to be hidden whenever the other is shown. Only
        // the visible one is filled, and the conditions are written to that one too.
        plain.Node.Active = !ShowsFilms;
        withFilm.Node.Active = ShowsFilms;
        if (ShowsFilms)
            withFilm.Init(offer);
        else
            plain.Init(offer);
        (ShowsFilms ? withFilm.Node : plain.Node).Require<Text>("Conditions").Value =
            $"{StrRes.GetText("997875")}。{terms.ChallengeOf(offer)}".Replace("\n", "");
        ReportChoice(tab, offer.productId, name);
    }

    /// <summary>
    /// A switch changes two toggles, the old one to off and the new one to on. Only the one that
    /// goes on is reported, so each switch counts once.
    /// </summary>
    static void ReportChoice(Toggle tab, string target, string name) => tab.OnValueChanged.Add(isOn =>
    {
        if (!isOn)
            return;
        new LogRequest("switchPurchaseItemTab").set("target", target).send();
        TallyoSender.Send_Click(name);
    });

    /// <summary>
    /// Null unless the channel has an event, events are enabled, its dates include now and, outside
    /// the CN region, no films are shown. Both halves of the panel ask here, but only the offers
    /// also demand a countdown.
    /// </summary>
    static Json_normalPromotionPayload? PromotionOf(Json_ListAllProducts data) =>
        data.normalPromotion.GetPromotionPayloadByChannel() is { } promotion && GlobalData.showPromotions
            && (AppConst.IsRegion_CN || !ShowsFilms) && IsOn(promotion)
            ? promotion
            : null;

    void ShowPromotion(Json_normalPromotionPayload promotion, Toggle tab, RawImage place, bool isAfterPurchase)
    {
        tab.Node.Require<Text>("Text").Value = promotion.tabTitle;
        var address = isAfterPurchase ? promotion.imageAfterPurchase : promotion.imageBeforePurchase;
        PromotionPicture.Load(address, isAfterPurchase, picture =>
        {
            // The picture may come from the server after the panel has been closed.
            if (!IsDestroyed)
                place.Texture = picture;
        });
    }

    void ShowOwned(List<Json_giftBagProduct> owned, Json_ListAllProducts data)
    {
        Node.Require<Text>("OwnedNames").Value = string.Join('、', owned.Select(product => product.name));
        // Several products can cover the same degree, and the terms are chosen by the set of
        // degrees, so doubles are dropped first.
        var grades = owned.SelectMany(product => product.degrees).Distinct();
        Node.Require<GiftBagProduct_Purchased>("Terms").Init(data.scholarshipPromotion, GiftCourses.Of([.. grades]));
        var promotion = PromotionOf(data);
        // OrdersToShip reads the order of each product it picks, which is why it gets owned and
        // not the whole catalogue.
        var shipped = AddressForm.OrdersToShip(owned);
        _AddressContentAP.Init(shipped, data.addresses);
        _AddressToggleAP.Node.Active = shipped.Count > 0 && AppConst.IsRegion_CN;
        _PromotionToggleAP.Node.Active = promotion is not null;
        // The products tab is of use only if there is another one to switch to. The event is
        // opened first in the CN region; elsewhere, or without an event, the products are.
        _ProductsToggleAP.Node.Active = _PromotionToggleAP.Node.Active || _AddressToggleAP.Node.Active;
        (promotion is null || !AppConst.IsRegion_CN ? _ProductsToggleAP : _PromotionToggleAP).IsOn = true;
        if (promotion is not null)
            ShowPromotion(promotion, _PromotionToggleAP, _PromotionContentAP, isAfterPurchase: true);
    }

    /// <summary>Whether it is on by the server's clock, the first and the last moment included.</summary>
    static bool IsOn(Json_normalPromotionPayload promotion) => ServerText.Flag(promotion.eligible)
        && TimeOf(promotion.currentDate) is { } now && TimeOf(promotion.startDate) <= now && now <= TimeOf(promotion.endDate);

    /// <summary>
    /// Text that is no date gives null, and a comparison with null is false. An event with an
    /// unreadable start or end therefore counts as off. Text without an offset is read as local
    /// time.
    /// </summary>
    static DateTimeOffset? TimeOf(string text) =>
        DateTimeOffset.TryParse(text, CultureInfo.InvariantCulture, out var time) ? time : null;

    sealed class Entry
    {
        public string? Page { get; set; }
    }
}
