using System.Collections;
using Vesk.App.Guidance;
using Vesk.App.Learning;
using Vesk.App.Social;
using Vesk.App.Store;

namespace Vesk.App.Worlds;

/// <summary>The song book, home of the play world: shelves of songs, one below the other.</summary>
public sealed class SongBookMapPanel : Panel
{
    const float WidgetDelay = 0.02f;
    const float WideScreenMargin = 89.805f;
    const float SecondsToMenus = 1;
    const float MarginAboveMenus = 24;

    static readonly Vector2 TitlePlace = new(376.1f, 30.85f);

    public AudioClip? bgClip;
    public Sprite? keyborad_RecommendIcon;

    /// <summary>Covers the page's upper end, where nothing shows of the shelves that pass below it.</summary>
    public Node topBar = null!;

    Node conTentRtf = null!;

    // Where the learner was; until the page is touched, it goes there as its sections arrive.
    float? returnTo;

    Node giftBagBtn = null!;
    TagManager tagManager = null!;
    VeskShowManager veskShowManager = null!;
    RecommendationManager recommendationManager = null!;
    SingleTeachManager singleTeachManager = null!;
    RankListAllManager rankListAllManager = null!;
    SongMenuManager songMenuManager = null!;
    PickCoinWidgetView? pickCoinWidget;
    BiscuitsCoinWidgetView? biscuitsCoinWidget;

    public static SongBookMapPanel? instance => Stage.Current.Live<SongBookMapPanel>();

    /// <summary>The show that is pointed out to the learner.</summary>
    public static string SelectVeskShowID
    {
        get => Stage.Current.Shared<Visit>().SelectVeskShowID;
        set => Stage.Current.Shared<Visit>().SelectVeskShowID = value;
    }

    /// <summary>The learner comes from elsewhere, not back from a song.</summary>
    public static bool topToSongbookPanel
    {
        get => Stage.Current.Shared<Visit>().IsNew;
        set => Stage.Current.Shared<Visit>().IsNew = value;
    }

    static string PageName => $"演奏世界_{GlobalData.CurrentInstrument}";

    float ScrollLimit => Math.Max(0, conTentRtf.Height - Node.Height);

    public override void OnOpen()
    {
        Tallyo.PageBegin(PageName);
        OnOpenTallyoLog();
        app.audioManager.PlayMusic(bgClip);
        UpdateContentView();
        SubjectInit();
        Listen<NewDayMessage>(_ => SubjectInit());
        After(WidgetDelay, WidgetInit);
        app.canvasManager.wishOrCollectionLastPanel = app.canvasManager.profileSwitchToTarget = panelTag;
    }

    public override void OnResume()
    {
        base.OnResume();
        biscuitsCoinWidget?.Show();
        pickCoinWidget?.Show();
        ShowGiftButton();
    }

    public override void OnClose()
    {
        Tallyo.PageEnd(PageName);
        app.audioManager.StopMusic();
        SelectVeskShowID = "";
        Stage.Shared<Visit>().Height = conTentRtf.Y;
    }

    /// <summary>The store opens over the page.</summary>
    public void HideWidget()
    {
        pickCoinWidget?.Hide();
        biscuitsCoinWidget?.Hide();
        giftBagBtn.Active = false;
    }

    /// <summary>Stacks the sections that are on show.</summary>
    public void UpdateContentView()
    {
        var isWide = ScreenUtils.GetScreenType() == ScreenUtils.Long;
        var height = 0f;
        foreach (var section in conTentRtf.Children.Where(section => section.Active))
        {
            if (section == tagManager.Node)
            {
                height = section.Height - section.Y;
                continue;
            }
            section.SetOffsets(section.OffsetMin with { X = isWide ? WideScreenMargin : 0 }, section.OffsetMax with { X = 0 });
            section.Y = -height;
            height += section.Height;
        }
        conTentRtf.Height = height;
        conTentRtf.Y = Math.Min(returnTo ?? conTentRtf.Y, ScrollLimit);
    }

    /// <summary>Goes back up to the shows, where one now draws the eye.</summary>
    public void PointOutShow(string id)
    {
        returnTo = null;
        conTentRtf.TweenY(0, SecondsToMenus);
        veskShowManager.Node.Require<RecommendationContentController>().ReturnToBeginning();
        veskShowManager.SwitchSelectAnima(id);
    }

    /// <summary>Shows the songs of a tag, in the first menu for themes.</summary>
    public void AppointTagToTagView(string appointedTagId)
    {
        returnTo = null;
        conTentRtf.TweenY(Math.Min(-songMenuManager.Node.Y - topBar.Height - MarginAboveMenus, ScrollLimit), SecondsToMenus);
        songMenuManager.songMenuSecondManager.AppointSwapSongMenu(appointedTagId);
    }

    protected override void OnCreate()
    {
        conTentRtf = Node["Scroll View/Viewport/Content"];
        tagManager = conTentRtf.Require<TagManager>("TagManager");
        veskShowManager = conTentRtf.Require<VeskShowManager>("RecommendationManager");
        recommendationManager = veskShowManager.Node.Require<RecommendationManager>();
        singleTeachManager = conTentRtf.Require<SingleTeachManager>("SingleTeachManager");
        rankListAllManager = conTentRtf.Require<RankListAllManager>("RankListAllManager");
        songMenuManager = conTentRtf.Require<SongMenuManager>("SongMenuManager");
        giftBagBtn = Node["GiftBagBtn"];
        giftBagBtn.Require<Button>().OnClick.Add(OnGiftBagClick);
        Node.Require<Button>("IndexBtn").OnClick.Add(() => app.canvasManager.SwitchPanel(VeskPanel.SongBookIndexPanel));
        Node.Require<Tool_ScrollView>("Scroll View").OnTouched.Add(OnTouched);
        if (GlobalData.IsKeyboard)
            recommendationManager.Node.Require<Image>("icon").Sprite = keyborad_RecommendIcon;
        returnTo = topToSongbookPanel ? 0 : Stage.Shared<Visit>().Height;
        ShowGiftButton();
        Stage.Screen.Resized += UpdateContentView;
    }

    protected override void OnDestroy() => Stage.Screen.Resized -= UpdateContentView;

    static void OnOpenTallyoLog()
    {
        Funnels.Report(TallyoKey.Map, ("学习访问地图演奏世界", "从首页进来的"), ("学习访问地图第二步", "play"));
        GuideFunnel.SongBook.Report();
    }

    /// <summary>A title unrolls over the songs of the day, wobbles and fades. It is shown on two visits.</summary>
    static IEnumerator PlayGuideTitleEffect(Node mask, Node title)
    {
        const float raised = 35.88f;
        mask.Width = 0;
        mask.AnchoredPosition = TitlePlace;
        title.Require<CanvasGroup>().Alpha = 1;
        yield return Wait.Seconds(1);
        yield return mask.TweenSize(new(title.Width, mask.Height), 0.6);
        yield return Wait.Seconds(0.15);
        yield return mask.TweenY(raised, 0.1);
        foreach (var (tilt, seconds) in new[] { (-2.3f, 0.15), (2.3f, 0.15), (-1, 0.1), (0, 0.1) })
            yield return title.TweenRotation(tilt, seconds);
        yield return mask.TweenY(TitlePlace.Y, 0.15);
        yield return Wait.Seconds(0.5);
        yield return title.Require<CanvasGroup>().TweenAlpha(0, 0.2);
        GuideManager.MarkDone(GuideManager.IsPending(NavigationProgressDefine.recommendation1)
            ? NavigationProgressDefine.recommendation1
            : NavigationProgressDefine.recommendation2);
    }

    // The instruments other than the keyboard have their gifts elsewhere.
    void ShowGiftButton() => giftBagBtn.Active = GlobalData.IsKeyboard;

    void OnTouched()
    {
        SongBookSearch.Instance?.HideSearchSongRect();
        conTentRtf.KillTweens();
        returnTo = null;
    }

    void OnGiftBagClick()
    {
        app.audioManager.PlaySFXOnClickFunItem();
        GiftBagPanel.Open();
        LogSender.Send_Pakage("演奏地图", "主动访问");
        TallyoSender.Send_Event_Key_Value(TallyoEventID.Package, "initiativeClick", "演奏地图");
    }

    void SubjectInit()
    {
        Need(new Http_GetFirstThreeColumns { userId = ServerInterface.getUserId(), date = GlobalData.SongBookDate },
            SetFirstThreeColumns);
        rankListAllManager.Init();
        songMenuManager.Init();
    }

    void SetFirstThreeColumns(Json_GetFirstThreeColumns reply)
    {
        tagManager.Init(reply.hotTags);
        veskShowManager.Init(reply.veskShowPractices);
        recommendationManager.Init(reply.todaysPlaylist, veskShowManager);
        singleTeachManager.Node.Active = reply.singleTutorials.Count > 0;
        singleTeachManager.SetSingleTutorials(reply.singleTutorials);
        if (topToSongbookPanel)
            CheckGuide();
        topToSongbookPanel = false;
        UpdateContentView();
    }

    void WidgetInit()
    {
        var avatar = LoadHelper.LoadGameObjectAndGetScript<AvatarWidgetView>("Widget/AvatarWidget", Node);
        avatar.HideBg();
        pickCoinWidget = LoadHelper.LoadGameObjectAndGetScript<PickCoinWidgetView>("Widget/PickCoinWidget", Node);
        biscuitsCoinWidget = LoadHelper.LoadGameObjectAndGetScript<BiscuitsCoinWidgetView>("Widget/BiscuitsCoinWidget", Node);
        var menu = LoadHelper.LoadGameObjectAndGetScript<MenuWidgetView_Map>("Widget/MenuWidget_Map", Node);
        foreach (var widget in new WidgetViewBase[] { avatar, pickCoinWidget, biscuitsCoinWidget, menu })
            widget.Show();
        app.userManager.RefreshUserProfile();
    }

    void CheckGuide()
    {
        var mask = recommendationManager.Node["guideTitleMaskRect"];
        mask.Active = GuideManager.IsPending(NavigationProgressDefine.recommendation1)
            || GuideManager.IsPending(NavigationProgressDefine.recommendation2);
        if (mask.Active)
            RestartRoutine(PlayGuideTitleEffect(mask, mask["guideTitle"]));
    }

    sealed class Visit
    {
        public string SelectVeskShowID = "";
        public bool IsNew;

        /// <summary>How far down the page the learner was.</summary>
        public float Height;
    }
}
