/*
 * Turns a catalogue reply into what the store shows. OnGetListAllProducts drops bought products,
 * swaps in discounted ones, lets StoreTabs decide on the tabs and fills the views behind them.
 * Only then does it switch the first tab on, which leads to SelectToggle and so to the matching
 * view. After a purchase Renew compares the new reply with listData, and either refreshes the
 * RechargeManager or has the panel opened afresh.
 */
using Vesk.App.Learning;
using Vesk.App.Worlds;

namespace Vesk.App.Store;

// What the catalogue has decides the tabs.
public sealed partial class GiftBagPanel
{
    Node? pickCoinWidget;

    /// <summary>
    /// An inactive toggle is passed over even if it is on, so tabs must be activated before one is
    /// chosen. Null when no active tab is on.
    /// </summary>
    Tab? Chosen => tabs.Values.FirstOrDefault(tab => tab.Toggle.Node.Active && tab.Toggle.IsOn);

    static bool IsOnOffer(Json_giftBagProduct product) => product.orderInfo is null;

    /// <summary>
    /// The type looked for depends on the mode: in musicality mode a plain studyPlanOnly package is
    /// the musicality course, elsewhere only the bundle counts.
    /// </summary>
    static bool OffersMusicality(Json_ListAllProducts reply) => reply.package.products.Exists(product =>
        IsOnOffer(product)
            && product.productType == (GlobalData.IsMusicality ? "studyPlanOnly" : "musicalityAndInstrumentCourse"));

    void OnGetListAllProducts(Json_ListAllProducts reply)
    {
        listData = reply;
        // What was bought before is no longer for sale. A discount code lowers the price of whatever has a course in it.
        var package = new Json_package
        {
            products = reply.package.products.FindAll(IsOnOffer).ConvertAll(product =>
                reply.discountedPackage.products.Find(other => other.productId == product.productId) ?? product),
        };
        var instruments = package.products.FindAll(product => product.productType == "instrumentOnly");
        var hasMusicality = OffersMusicality(reply) && GlobalData.experiment["huaweiGitfBagTab"].AsBool;
        var offer = OfferOf(reply);
        var choice = new StoreTabs
        {
            Region = AppConst.Region,
            IsMusicality = GlobalData.IsMusicality,
            IsInReview = GlobalData.InAppReview,
            SellsInstruments = reply.showInstrumentPackage,
            Offer = offer,
            HasInstruments = instruments.Count > 0,
            HasBundles = package.products.Exists(product => product.productType == "studyPlanAndInstrument"),
            HasPromotion = GlobalData.showPromotions
                && (GlobalData.IsMusicality ? AppConst.IsRegion_CN : reply.normalPromotion.payload.Count > 0),
            HasMusicality = hasMusicality,
            Wish = Wish,
        };
        var shown = choice.Shown;

        ShowBalance();
        // Filled whatever tabs are shown; the views below are looked up only if their tab is among
        // them.
        Node.GetBelow<RechargeManager>()!.InitAwake(reply, offer);
        if (shown.Contains(StoreTab.Course))
            Node.GetBelow<NewGiftProduct>()!.InitAwake(reply.scholarshipPromotion, package, offer);
        if (shown.Contains(StoreTab.Promotion) && !GlobalData.IsMusicality)
            Node.GetBelow<EventPlanning>()!.Init(reply.normalPromotion, reply.showMusicalityCampaign);
        if (shown.Contains(StoreTab.Instruments))
            Node.GetBelow<SellGuitarOrUkulele>()!.InitAwake(instruments);
        if (shown.Contains(StoreTab.InstrumentAndCourse))
            Node.GetBelow<InstrumentGift>()!.Init(reply, package, offer);
        if (shown.Contains(StoreTab.CourseAndMusicality))
            Node.GetBelow<InstrumentCourseAndMusicality>()!.Init(reply.scholarshipPromotion, package, offer);
        // Has to be true before the first tab is switched on, because InitVideoEffect returns at
        // once without it.
        isFirstPlayVideoEffect = true;

        // Held only while the first tab is switched on, so that SelectToggle can tell this choice
        // from the learner's own in the log.
        isDefaultSelect = true;
        foreach (var (tab, parts) in tabs)
            parts.Toggle.Node.Active = shown.Contains(tab);
        // Comes after the loop, since Chosen ignores a toggle whose node is still inactive.
        tabs[choice.First].Toggle.IsOn = true;
        isDefaultSelect = false;

        // The bar counts and places active tabs, so it is laid out once their activity is settled.
        Node.Require<GiftAndRechargeContro>("GiftAndRecharge").SetGiftAndRechargeToggleRTF();
    }

    // A bonus for the first purchase of a pack is gone after it. A package changes what is on offer on every tab.
    void Renew(Json_ListAllProducts reply)
    {
        // With five products on offer at first and four now, the panel is outdated. Without an
        // earlier reply the left side is null and differs from any count. If isFrozen holds back
        // the reopening, OnResume finds this flag and does it.
        isOutdated = listData?.package.products.Count(IsOnOffer) != reply.package.products.Count(IsOnOffer);
        if (!isOutdated)
            Node.GetBelow<RechargeManager>()!.InitAwake(reply, OfferOf(reply));
        else if (!isFrozen)
            app.canvasManager.ReopenTopPanel();
    }

    GradeOffer OfferOf(Json_ListAllProducts reply)
    {
        bool Sells(GiftCourseType grade) => reply.package.products.Exists(product =>
            IsOnOffer(product) && product.productType == "studyPlanOnly" && product.giftCourseType == grade);

        if (GlobalData.IsMusicality)
            return OffersMusicality(reply) ? GradeOffer.AllGrades : GradeOffer.NoGrade;
        // Three conditions must hold together: a package on offer, an instrument other than the
        // keyboard, and a learner who may see the grade. A missing learner counts as no.
        var hasIntermediate = Sells(GiftCourseType.Intermediate) && !GlobalData.IsKeyboard
            && app.userManager.me?.showIntermediateDegree == true;
        return (Sells(GiftCourseType.Primary), hasIntermediate) switch
        {
            (true, true) => GradeOffer.AllGrades,
            (true, false) => GradeOffer.PrimaryOnly,
            (false, true) => GradeOffer.IntermediateOnly,
            _ => GradeOffer.NoGrade,
        };
    }

    /// <summary>
    /// Every toggle reports here, whether it goes on or off. Both kinds of call bring marks and
    /// views in line; only ison true rewinds the pages, starts the film's effect and logs.
    /// </summary>
    void SelectToggle(bool ison)
    {
        foreach (var tab in tabs.Values)
            tab.Toggle.Node["Checkmark"].Active = tab.Toggle.IsOn;
        // With no tab on, the last view stays as it is.
        if (Chosen is not { } chosen)
            return;
        foreach (var view in tabs.Values.Select(tab => tab.View))
            view.Active = view == chosen.View;
        pickCoinWidget?.Active = chosen == tabs[StoreTab.Coins];
        foreach (var page in ison ? chosen.View.GetAllBelow<ScrollView>() : [])
        {
            // Stopped before the rewind, so that leftover momentum doesn't carry the page away
            // from its top.
            page.StopMovement();
            page.Content!.Y = 0;
        }
        // Only an event may still wait for its picture.
        if (chosen != tabs[StoreTab.Promotion])
            DelayHidePreloadImg();
        if (!ison)
            return;
        if (chosen == tabs[StoreTab.Course])
            Node.GetBelow<GiftCourseDetails>()!.InitVideoEffect();
        LogSender.Send_PurchaseLeads(chosen.Label + (isDefaultSelect ? "默认选中" : "主动选中"));
    }

    // The screen below has a balance of its own, which a wide window would show beside this one.
    void ShowBalance()
    {
        pickCoinWidget = ResLoader.LoadAndInstantiate_NoSetSizeDelta(
            VeskResLoader.GetBaseResPath("Prefabs/UI/Widget/PickCoinWidget"), Node);
        pickCoinWidget.Name = "PickCoinWidget";
        // Starts hidden; SelectToggle shows it with the coins tab alone, so it must exist before
        // the first tab is chosen.
        pickCoinWidget.Active = false;
        var ratio = Stage.Screen.Ratio;
        // Anchored to the top right corner, hence the negative offsets, which lead inwards.
        pickCoinWidget.SetAnchor(Vector2.One);
        pickCoinWidget.AnchoredPosition = ratio < ScreenUtils.LongRatio ? new(-407.6f, -55.3f) : new(-616.56f, -83.4f);
        if (ratio > AppConst.PadAspect)
            SelectHideWidget();
    }

    /// <summary>
    /// The first screen found in this order hides its widget, and the rest are left alone.
    /// </summary>
    void SelectHideWidget()
    {
        if (TopPanel.GetInstance() is { } home)
            home.HideWidget();
        else if (Stage.Live<SongBookMapPanel>() is { } songBook)
            songBook.HideWidget();
        else if (Stage.Live<GradeMapPanel>() is { } map)
            map.HideWidget();
        else if (GlobalData.IsMusicality && app.canvasManager.Contains(VeskPanel.MusicalityMapPanel))
            LuaUtils.CallGlobal("MusicalityMapPanel.HideWidget");
    }
}
