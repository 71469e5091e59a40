using Vesk.App.Learning;

namespace Vesk.App.Store;

/// <summary>What the learner has bought and exchanged, where it goes, and the offers that come with it.</summary>
public sealed class NewPurchaseAfterPanel : Panel
{
    public Toggle giftBagToggle = null!;
    public Toggle myAddressToggle = null!;
    public Toggle exchangeToggle = null!;
    public Toggle productPurchasedToggle = null!;
    public Toggle universalTimeLimitToggle = null!;
    public Toggle intermediateTimeLimitToggle = null!;
    public Toggle instrumentTimeLimitToggle = null!;
    public MyAddressContent myAddressContent = null!;
    public ExchangeContent exchangeContent = null!;
    public Node course = null!;

    public static NewPurchaseAfterPanel? Instance => Stage.Current.Live<NewPurchaseAfterPanel>();

    public static bool isShowMyAddressContent { get => Visit.ShowsAddress; set => Visit.ShowsAddress = value; }

    public static bool isShowMyExchangeContent { get => Visit.ShowsRecords; set => Visit.ShowsRecords = value; }

    /// <summary>Opens the offer of the current course, ready to be started.</summary>
    public static bool toApplyTimeLimit { get => Visit.AppliesForOffer; set => Visit.AppliesForOffer = value; }

    public Json_ListAllProducts Catalogue { get; private set; } = new();

    static PurchasesVisit Visit => PurchasesVisit.Current;

    public override void OnOpen() => this.NeedCatalogue(OnGetListAllProducts);

    public override void OnClose() => Visit.Forget();

    /// <summary>After a purchase the teacher waits behind the screen.</summary>
    public void Close()
    {
        PopMe();
        if (AppConst.IsRegion_CN && GlobalData.ToTeacherQR)
            app.canvasManager.PushPanel(VeskPanel.AddTeacherQRPanel);
    }

    /// <summary>Leads to the store, where there is something to buy.</summary>
    public void OpenStore()
    {
        PopMe();
        GiftBagPanel.Open();
    }

    void OnGetListAllProducts(Json_ListAllProducts data)
    {
        Catalogue = data;
        Need(new Http_ExchangeGiftRecord { userId = ServerInterface.getUserId(), succeededOnly = "true" },
            reply => ShowContents(reply.productsForGuitarCompatibility));
    }

    void ShowContents(List<Json_GiftRecord> records)
    {
        var owned = Catalogue.package.products.FindAll(product => product.orderInfo is not null);
        var shipped = AddressForm.OrdersToShip(owned);
        exchangeContent.InitExchangeGiftRecord(records);
        myAddressContent.Init(MyAddressContent.isExchangeGift ? [] : shipped, Catalogue.addresses);
        ShowCourse(owned);

        giftBagToggle.Node.Active = !MyAddressContent.isExchangeGift;
        myAddressToggle.Node.Active = shipped.Count > 0 || isShowMyAddressContent;
        exchangeToggle.Node.Active = AppConst.IsRegion_CN && records.Count > 0;
        var lacksAddress = shipped.Exists(order => !Catalogue.addresses.Exists(address => address.orderId == order));
        var first = isShowMyExchangeContent && exchangeToggle.Node.Active ? exchangeToggle
            : MyAddressContent.isExchangeGift || (lacksAddress && !toApplyTimeLimit) ? myAddressToggle
            : giftBagToggle;
        first.IsOn = true;
    }

    void ShowCourse(List<Json_giftBagProduct> owned)
    {
        bool Owns(GiftCourseType grade) => owned.Exists(product => product.giftCourseType == grade
            || product.giftCourseType == GiftCourseType.All);
        universalTimeLimitToggle.Node.Active = GlobalData.IsMusicality ? owned.Count > 0 : Owns(GiftCourseType.Primary);
        universalTimeLimitToggle.Node.Require<Text>("btnText").Value =
            StrRes.GetText(GlobalData.IsMusicality ? "400726" : "302641");
        intermediateTimeLimitToggle.Node.Active = !GlobalData.IsMusicality && Owns(GiftCourseType.Intermediate);
        instrumentTimeLimitToggle.Node.Active =
            NewPurchaseAfterTimeLimit_Instrument.GetInstrumentPromotion(Catalogue) is not null;

        var offer = GlobalData.IsIntermediate ? intermediateTimeLimitToggle : universalTimeLimitToggle;
        (toApplyTimeLimit && offer.Node.Active ? offer : productPurchasedToggle).IsOn = true;

        course["Owned"].Active = owned.Count > 0;
        course["None"].Active = owned.Count == 0;
        // Whoever has learnt everything without paying has it open too.
        var hasMore = Catalogue.package.products.Exists(product => product is { orderInfo: null, productType: "studyPlanOnly" });
        course.Require<Text>("None/Text").Value = StrRes.Format(hasMore ? "997821" : "997824", GlobalData.CurrentInstrumentName);
        course["None/ToStore"].Active = hasMore;
        course["Open"].Active = course["Check0"].Active = owned.Exists(product => product.degrees.Count > 0);
        course["Frame"].Active = course["Check2"].Active = owned.Exists(product => product.avatarFrameName.Length > 0);
        course.Require<Text>("Names").Value = string.Join('\n', owned.Select(product => product.name));
        course.Require<Text>("Coins").Value = StrRes.Format("997823", owned.Sum(product => ServerText.Int(product.rewardAmount)));
    }
}
