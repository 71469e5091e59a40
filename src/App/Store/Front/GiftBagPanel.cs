namespace Vesk.App.Store;

/// <summary>The store: its catalogue, the tabs that show parts of it, and the way from a price to the till.</summary>
[Scriptable]
public sealed partial class GiftBagPanel : Panel
{
    readonly Dictionary<StoreTab, Tab> tabs = [];
    readonly GiftBagStay stay = new();

    /// <summary>The opening effect of the course film is still to come.</summary>
    public bool isFirstPlayVideoEffect;

    string tallyoGiftValue = "";

    /// <summary>The clock's time at which the tab in view was chosen.</summary>
    double? tabChosen;

    bool isDefaultSelect;
    bool isOutdated;
    Json_ListAllProducts? listData;

    /// <summary>Null while the store is closed.</summary>
    public static GiftBagPanel? Instance => Stage.Current.Live<GiftBagPanel>();

    /// <summary>What the learner has come for.</summary>
    public static StoreWish Wish { get => Visit.Wish; private set => Visit.Wish = value; }

    /// <summary>From where the learner came, as the log server is told.</summary>
    public static string FromPage => LogSender.entryGiftMode;

    static LastVisit Visit => Stage.Current.Shared<LastVisit>();

    static string PageName => $"礼包界面-{GlobalData.CurrentInstrument}";

    public static void Open(StoreWish wish = StoreWish.Packages)
    {
        Wish = wish;
        CanvasManager.instance.PushPanel(VeskPanel.GiftBagPanel);
    }

    public override void OnOpen()
    {
        // Its parts had to come to life first.
        tabs[StoreTab.Course].View.Active = false;
        if (Wish != StoreWish.Coins)
            Tallyo.PageBegin(PageName);
        app.userManager.SetUserNavigationProgress(NavigationProgressDefine.studyMapGift);
        LogSender.Send_Navigation("GiftNavigation");
        this.NeedCatalogue(OnGetListAllProducts);
        Listen<PurchaseMessage>(_ => this.NeedCatalogue(Renew));
        stay.Begin(FromPage);
    }

    public override void OnResume()
    {
        base.OnResume();
        if (isOutdated)
            After(0, app.canvasManager.ReopenTopPanel);
    }

    public override void OnClose()
    {
        ReportDwelling();
        if (Wish != StoreWish.Coins)
            Tallyo.PageEnd(PageName);
        stay.End(FromPage);
    }

    public void OpenGift() => tabs[StoreTab.Course].Toggle.IsOn = true;

    public void DelayHidePreloadImg() => Node["preloadImg"].Active = false;

    public void OnClickDetails()
    {
        GuitarDetailPanel.getClone(Node);
        GiftBagStay.ReportAction("instrumentInfo");
    }

    public void OpenTeacher() => app.canvasManager.PushPanel(VeskPanel.AddTeacherQRPanel);

    /// <summary>What the analytics call a package of the last reply; empty for an unknown one.</summary>
    public string GetLogTallyoInfo(string productId) =>
        listData?.package.products.FindLast(product => product.productId == productId) is { } package
            ? $"{(package.productType == "instrumentOnly" ? package.instrumentInfo.name : package.name)}_{package.Price}元"
            : listData?.pickCoin.products.FindLast(product => product.productId == productId) is { } coins
                ? $"{coins.rewardAmount}个拨片币_{coins.price}元"
                : "";

    /// <summary>Reports how long the last tab was in view, and which comes now.</summary>
    public void SendGiftTallyo(bool isToggle)
    {
        if (!isToggle)
            return;
        ReportDwelling();
        tabChosen = Clock.Time;
        if (Chosen is { } tab)
            tallyoGiftValue = tab.DwellLabel;
        TallyoSender.Send_GiftPage(tallyoGiftValue);
    }

    public void CloseButtonClick() => PopMe();

    protected override void OnStart()
    {
        // The analytics learn of a visit from OnOpen, with where the learner came from.
    }

    protected override void OnCreate()
    {
        AddTab(StoreTab.Course, "Gift", "_BeforePurchase", "课程TAB-", "单卖乐器课程界面");
        AddTab(StoreTab.Coins, "Recharge", "RechargeView", "拨片币TAB-", "拨片币界面");
        AddTab(StoreTab.Promotion, "EventPlanning", GlobalData.IsMusicality ? "ShareView" : "EventPlanning", "活动TAB-", "活动界面");
        AddTab(StoreTab.Instruments, "SellInstrument", "SellGuitarOrUkulele", "展示琴TAB-", "单独卖琴界面");
        AddTab(StoreTab.InstrumentAndCourse, "GiftAndInstrument", "InstrumentAndCourse", "琴+课TAB-", "琴+课界面");
        AddTab(StoreTab.CourseAndMusicality, "InstrumentAndMusicality", "InstrumentCourseAndMusicality", "单课+乐感课TAB-",
            "乐器课+乐感课界面");
    }

    void AddTab(StoreTab tab, string toggleName, string viewName, string label, string dwellLabel)
    {
        var toggle = Node.Require<Toggle>($"GiftAndRecharge/{toggleName}");
        toggle.OnValueChanged.Add(SelectToggle);
        toggle.Node.Active = false;
        tabs[tab] = new Tab(toggle, Node.Find(viewName)!, label, dwellLabel);
    }

    void ReportDwelling()
    {
        var seconds = Clock.Time - tabChosen;
        if (seconds > 0)
            TallyoSender.Send_GiftDuration($"{tallyoGiftValue}_{(int)seconds}");
    }

    sealed record Tab(Toggle Toggle, Node View, string Label, string DwellLabel);

    sealed class LastVisit
    {
        public StoreWish Wish { get; set; }
    }
}
