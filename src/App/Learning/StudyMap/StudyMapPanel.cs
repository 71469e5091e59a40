using Vesk.App.Guidance;

namespace Vesk.App.Learning;

/// <summary>The screen of the study world: the map of the current instrument and grade below the top bar and the menu.</summary>
public sealed partial class StudyMapPanel : Panel
{
    const string MusicArchive = "base/audioclip/mapclips";
    const float MusicDelay = 0.1f;

    static readonly string[] MusicNames =
        ["GuitarPrimaryStudyMapBg", "GuitarIntermediateStudyMapBg", "UkuleleIntermediateStudyMapBg"];

    static readonly Vector2 PlanButtonPlace = new(83, 35);

    StudyMapManager manager = null!;
    AudioClip?[] bgClip = [];
    BiscuitsCoinWidgetView biscuitsCoinWidget = null!;
    PickCoinWidgetView pickCoinWidget = null!;
    GiftBagWidgetView giftBagWidget = null!;
    AvatarWidgetView avatarWidget = null!;
    MenuWidgetView_Map menuWidget = null!;
    LevelSelectWidget? levelSelectWidget;
    Button myPlanButton = null!;

    /// <summary>Null while the study map is not open.</summary>
    public static StudyMapPanel? Instance => Stage.Current.Live<StudyMapPanel>() is { IsClosing: false } panel ? panel : null;

    static bool HasMap => GlobalData.IsGuitar || GlobalData.IsUkulele || GlobalData.IsKeyboard;

    static Vector2 MapSize =>
        GlobalData.IsKeyboard ? new(14000, 4500) : GlobalData.IsPrimary ? new(12000, 4096) : new(13000, 4500);

    Node? MapRoot => Node.GetBelow<StudyCourseUnlockController>()?.Node;

    public override void OnOpen()
    {
        ReportEntry();
        InitMap();
        app.canvasManager.wishOrCollectionLastPanel = panelTag;
        app.canvasManager.profileSwitchToTarget = panelTag;
    }

    public override void OnClose()
    {
        Tallyo.PageEnd(PageName);
        CancelDelayed();
        app.audioManager.StopMusic();
    }

    public override void OnFrozen()
    {
        base.OnFrozen();
        manager.DisableMapControl();
        avatarWidget.Hide();
        menuWidget.Hide();
        levelSelectWidget?.Hide();
    }

    public override void OnResume()
    {
        base.OnResume();
        manager.EnableMapControl();
        ShowWidgets();
        biscuitsCoinWidget.Show();
        if (GlobalData.justPurchasedProduct)
            ShowPurchase();
    }

    public void HideWidget()
    {
        pickCoinWidget.Hide();
        biscuitsCoinWidget.Hide();
        giftBagWidget.HideGift();
    }

    public void UpdateView()
    {
        avatarWidget.UpdateView();
        giftBagWidget.UpdateView();
        pickCoinWidget.UpdateView();
        menuWidget.UpdateView();
    }

    public void SetClickMaskActive(bool isActive) => ClickMask.Set(Node, isActive);

    public void OnMyPlanButtonClick()
    {
        app.audioManager.PlaySFXOnClickFunItem();
        app.canvasManager.PushPanel(VeskPanel.StudyPlanPanel);
        ReportPlanButton();
    }

    public void PlayIntermediateAnim() => Logger.Log("中级课程动效 =================== ");

    public void PlayPrimaryAnim() => Logger.Log("初级课程动效 =================== ");

    protected override void OnCreate()
    {
        manager = Node.Require<StudyMapManager>();
        Listen<ChangeCourseMessage>(ChangeCourse);
        app.playgroundManager.Abandoned += OnRequestAbandoned;
        LoadBundleMap();
    }

    protected override void OnDestroy() => Stage.Live<PlaygroundManager>()?.Abandoned -= OnRequestAbandoned;

    protected override void Update()
    {
        if (isLoad)
            loadTime += Clock.DeltaTime;
        StepEntry();
    }

    void LoadBundleMap()
    {
        shownGrade = GlobalData.CurrentCourseGrade;
        if (!HasMap)
            return;
        var instrument = GlobalData.CurrentInstrument.ToString();
        var archive = $"{instrument}/studymap/{GlobalData.CurrentCourseGrade}studymap".ToLowerInvariant();
        var asset = $"{(GlobalData.IsIntermediate ? "InterMediate" : "")}{instrument}StudyMap";
        ResLoader.LoadABWithDependencies(archive)?.Load<Template>(asset)?.Instantiate(Node).SiblingIndex = 0;
        ResLoader.UnloadABLater(archive);
    }

    void InitMap()
    {
        var map = MapRoot;
        map?.Size = MapSize;
        InitAudioClip();
        Init();
        manager.Init(map);
    }

    void Init()
    {
        if (!isChangeCourse)
            CreateWidgets();
        CollectEntryActions();
        if (isChangeCourse)
            levelSelectWidget?.ResetBtnPos();
        SetStatusToNormal();
    }

    // The archive is read with the map's, as a later frame would stall for it while the map already moves.
    void InitAudioClip()
    {
        var archive = ResLoader.LoadABWithDependencies(MusicArchive);
        bgClip = [.. MusicNames.Select(name => archive?.Load<AudioClip>(name))];
        var music = GlobalData.IsPrimary ? bgClip[0] : GlobalData.IsGuitar ? bgClip[1] : GlobalData.IsUkulele ? bgClip[2] : null;
        if (music is not null)
            After(MusicDelay, () => app.audioManager.PlayMusic(music));
    }

    void CreateWidgets()
    {
        excessiveImageBg = Node.Require<Image>("excessiveImageBg");
        avatarWidget = LoadWidget<AvatarWidgetView>("AvatarWidget", Node);
        pickCoinWidget = LoadWidget<PickCoinWidgetView>("PickCoinWidget", Node);
        giftBagWidget = LoadWidget<GiftBagWidgetView>("GiftBagWidget", Node);
        menuWidget = LoadWidget<MenuWidgetView_Map>("MenuWidget_Map", Node);
        biscuitsCoinWidget = LoadWidget<BiscuitsCoinWidgetView>("BiscuitsCoinWidget", Node);
        if (app.userManager.me is { showIntermediateDegree: true } && (GlobalData.IsGuitar || GlobalData.IsUkulele))
            levelSelectWidget = LoadWidget<LevelSelectWidget>("LevelSelectWidget", menuWidget.Node);
        levelSelectWidget?.Node.Active = !GuideManager.IsPending(NavigationProgressDefine.flow1);
        ShowWidgets();

        myPlanButton = Node.Require<Button>("MyPlanButton");
        myPlanButton.OnClick.Add(OnMyPlanButtonClick);
        avatarWidget.Attach(myPlanButton.Node);
        myPlanButton.Node.AnchoredPosition = PlanButtonPlace;
    }

    static T LoadWidget<T>(string name, Node parent) where T : WidgetViewBase =>
        LoadHelper.LoadGameObjectAndGetScript<T>($"Widget/{name}", parent);

    void ShowPurchase()
    {
        GlobalData.justPurchasedProduct = false;
        app.playgroundManager.ChangeCourseLoadMap(MapName.StudyMap, () =>
        {
            if (!IsDestroyed)
            {
                manager.unlockController?.UpdateCourseItems(
                    StudyCourseUnlockController.UpdateCourseItemType.AccordingToData, isAnim: false);
            }
        });
    }

    void ShowWidgets()
    {
        avatarWidget.Show();
        pickCoinWidget.Show();
        giftBagWidget.Show();
        menuWidget.Show();
        levelSelectWidget?.Show();
    }

    void OnRequestAbandoned()
    {
        if (isLoad)
            CancelGradeSwitch();
        else if (awaitsLevelCourse)
            PostponeLevelUnlock();
    }
}
