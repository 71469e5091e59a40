using Vesk.App.Guidance;
using Vesk.App.Learning;

namespace Vesk.App.Worlds;

/// <summary>The screen of the practice world: the courses of the current grade as rooms in two columns.</summary>
public sealed partial class PracticeMapPanel : Panel
{
    const string MusicArchive = "base/audioclip/mapclips";
    const float MusicDelay = 0.1f;
    const string MapNode = "PracticeMap";

    const float MapWidth = 2338;

    /// <summary>The map fills a screen of this width; on a wider one it would show too few rooms at once.</summary>
    const float ScreenWidth = 1920;

    static readonly string[] SectionTexts = ["400801", "400802", "400803"];

    readonly List<DragAndNotifyStep.SnapParam> sections = [];

    ScrollView scrollRect = null!;
    PracticeCourseItem[] rooms = [];
    AvatarWidgetView avatarWidget = null!;
    PickCoinWidgetView pickCoinWidget = null!;
    GiftBagWidgetView giftBagWidget = null!;
    MenuWidgetView_Map menuWidget = null!;
    BiscuitsCoinWidgetView biscuitsCoinWidget = null!;
    LevelSelectWidget? levelSelectWidget;

    VeskMap? Map => app.playgroundManager.GetMapData(MapName.PracticeMap);

    static string PageName => $"练习地图_{GlobalData.CurrentInstrument}";

    static string MusicName =>
        GlobalData.IsPrimary ? "PracticeMapPanelbg" : $"{GlobalData.CurrentInstrument}IntermediateStudyMapBg";

    static Color? Tint => (GlobalData.CurrentInstrument, GlobalData.CurrentCourseGrade) switch
    {
        (Instrument.Guitar, CourseGrade.Primary) => Color.Parse("#4BB3E5"),
        (Instrument.Guitar, CourseGrade.Intermediate) => Color.Parse("#4B78F6"),
        (Instrument.Ukulele, CourseGrade.Primary) => Color.Parse("#0F8444"),
        (Instrument.Ukulele, CourseGrade.Intermediate) => Color.Parse("#FF6E00"),
        _ => null,
    };

    public static PracticeMapPanel? GetInstance() => Stage.Current.Live<PracticeMapPanel>();

    /// <summary>The next visit begins at the top.</summary>
    public static void ResetLastClosePos() => Stage.Current.Shared<Visit>().Heights.Clear();

    public override void OnOpen()
    {
        ReportEntry();
        // Whoever comes by the map goes back to it.
        app.isClickMatchPracticeBtn = false;
        app.playgroundManager.MapName = MapName.PracticeMap;
        OpenInitialize();
        CreateWidgets();
        // The way back from the learner's room can lead to another grade than the way there.
        if (Map is not { isLoaded: true })
            ReloadMap();
        if (GuideManager.IsPending(NavigationProgressDefine.practicemap1))
            app.guideManager.GuideItem.Maps.PracticeMapPanelGuide1(Node.Require<PracticeMoveControl>(MapNode).MoveToTargetY);
        else
            scrollRect.Content!.Y = Stage.Shared<Visit>().Heights.GetValueOrDefault(shownGrade);
        app.canvasManager.wishOrCollectionLastPanel = app.canvasManager.profileSwitchToTarget = panelTag;
    }

    public override void OnClose()
    {
        Tallyo.PageEnd(PageName);
        CancelDelayed();
        app.audioManager.StopMusic();
        Stage.Shared<Visit>().Heights[shownGrade] = scrollRect.Content!.Y;
    }

    public override void OnFrozen()
    {
        base.OnFrozen();
        avatarWidget.Hide();
        menuWidget.Hide();
        levelSelectWidget?.Hide();
    }

    public override void OnResume()
    {
        base.OnResume();
        ShowWidgets();
    }

    /// <summary>The store opens over the map.</summary>
    public void HideWidget()
    {
        pickCoinWidget.Hide();
        biscuitsCoinWidget.Hide();
        giftBagWidget.HideGift();
    }

    public void UpdateView()
    {
        giftBagWidget.UpdateView();
        avatarWidget.UpdateView();
        pickCoinWidget.UpdateView();
        menuWidget.UpdateView();
    }

    public void SetClickMaskActive(bool isActive) => ClickMask.Set(Node, isActive);

    protected override void OnCreate()
    {
        Listen<ChangeCourseMessage>(_ => ReloadMap());
        app.playgroundManager.Abandoned += OnRequestAbandoned;
        Stage.Screen.Resized += FitScreen;
    }

    protected override void OnDestroy()
    {
        Stage.Live<PlaygroundManager>()?.Abandoned -= OnRequestAbandoned;
        Stage.Screen.Resized -= FitScreen;
    }

    protected override void Update()
    {
        if (isLoad)
            loadTime += Clock.DeltaTime;
        FollowScrolling();
    }

    static void ReportEntry()
    {
        var grade = GlobalData.IsPrimary || GlobalData.IsIntermediate ? Funnels.Grade : "";
        Funnels.Report(TallyoKey.Map, ("学习访问地图练习世界", "从首页进来的"), ("学习访问地图第二步", $"practice-{grade}"));
        GuideFunnel.PracticeMap.Report($"practice-{Funnels.Grade}");
        TallyoSender.Send_Entry(TallyoEventID.PracticeMap, "进入练习地图");
        Tallyo.PageBegin(PageName);
    }

    /// <summary>Makes the map of the current grade.</summary>
    void OpenInitialize()
    {
        shownGrade = GlobalData.CurrentCourseGrade;
        var archive = $"{GlobalData.CurrentInstrument}/configs/practicemappanel".ToLowerInvariant();
        var map = ResLoader.LoadABWithDependencies(archive)!.Load<Template>(MapNode)!.Instantiate(Node);
        map.SiblingIndex = 1;
        ResLoader.UnloadABLater(archive);
        scrollRect = map.Require<ScrollView>("Scroll View");
        LoadOneByOne();
        FitScreen();
        if (Tint is { } tint)
            map.Require<Image>("_Level/lv_bg_frame").Color = map.Require<Image>("_Level/fk").Color = tint;
        InitAudioClip();
    }

    void FitScreen()
    {
        var screen = app.canvasManager.canvasRtf.Size;
        var share = Math.Min(1, screen.X / ScreenWidth);
        var scale = share * ScreenWidth / MapWidth;
        scrollRect.Node.SetScale(scale);
        scrollRect.Node.Size = new(MapWidth, screen.Y / scale);
        Node["_Level"].SetScale(share);
        scrollRect.Content!.Require<DragAndNotifyStep>().SetLocations(sections);
    }

    void LoadOneByOne()
    {
        var path = $"{GlobalData.CurrentInstrument}/practicemappanel/{GlobalData.CurrentCourseGrade}/data";
        var archive = ResLoader.LoadABWithDependencies(path);
        var data = JsonTree.Parse(archive?.Load<TextAsset>("practicedata")?.Text);
        var content = scrollRect.Content!;
        var count = Map is { isLoaded: true } map ? map.GetCourseCount() : 0;
        rooms = [.. content.CopyFirstChild(count).Select(room => room.Require<PracticeCourseItem>())];

        var sectionNames = SectionTexts.Select(StrRes.GetText).ToList();
        sections.Clear();
        (float X, float Y)[] columns = [(-564, 20), (348, -256)];
        foreach (var (order, room) in rooms.Index())
        {
            var course = Map!.GetCourseData(order)!;
            ref var column = ref columns[order % 2];
            room.Node.AnchoredPosition = new(column.X, column.Y);
            if (sectionNames.Contains(course.chineseName))
                sections.Add(new(-column.Y, course.chineseName));
            column.Y -= room.Init(order, course, archive, data["positions"], data["sizes"]);
        }
        content.Height = Math.Max(-columns[0].Y, -columns[1].Y);
        ResLoader.UnloadABLater(path);
    }

    // The archive is read with the map's, as a later frame would stall for it.
    void InitAudioClip()
    {
        if (ResLoader.LoadABWithDependencies(MusicArchive)?.Load<AudioClip>(MusicName) is { } music)
            After(MusicDelay, () => app.audioManager.PlayMusic(music));
    }

    void CreateWidgets()
    {
        avatarWidget = LoadWidget<AvatarWidgetView>("AvatarWidget");
        pickCoinWidget = LoadWidget<PickCoinWidgetView>("PickCoinWidget");
        giftBagWidget = LoadWidget<GiftBagWidgetView>("GiftBagWidget");
        menuWidget = LoadWidget<MenuWidgetView_Map>("MenuWidget_Map");
        biscuitsCoinWidget = LoadWidget<BiscuitsCoinWidgetView>("BiscuitsCoinWidget");
        if (app.userManager.me is { showIntermediateDegree: true } && (GlobalData.IsGuitar || GlobalData.IsUkulele))
            levelSelectWidget = LoadWidget<LevelSelectWidget>("LevelSelectWidget");
        ShowWidgets();
    }

    T LoadWidget<T>(string name) where T : WidgetViewBase =>
        LoadHelper.LoadGameObjectAndGetScript<T>($"Widget/{name}", Node);

    void ShowWidgets()
    {
        avatarWidget.Show();
        pickCoinWidget.Show();
        giftBagWidget.Show();
        menuWidget.Show();
        biscuitsCoinWidget.Show();
        levelSelectWidget?.Show();
    }

    sealed class Visit
    {
        /// <summary>How far down each grade's map the learner was.</summary>
        public readonly Dictionary<CourseGrade, float> Heights = [];
    }
}
