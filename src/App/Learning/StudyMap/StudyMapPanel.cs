using Vesk.App.Guidance;

namespace Vesk.App.Learning;

/// <summary>The screen of the study world: the map of the current instrument and grade below the top bar and the menu.</summary>
public sealed partial class StudyMapPanel : GradeMapPanel
{
    static readonly Vector2 PlanButtonPlace = new(83, 35);

    StudyMapManager manager = null!;

    /// <summary>Null while the study map is not open.</summary>
    public static StudyMapPanel? Instance => Stage.Current.Live<StudyMapPanel>() is { IsClosing: false } panel ? panel : null;

    protected override string World => MapName.StudyMap;

    protected override string PageName => $"学习地图-{GlobalData.CurrentInstrument}";

    protected override string PrimaryMusic => "GuitarPrimaryStudyMapBg";

    protected override Node PlaceOfLevelSelect => menuWidget.Node;

    static bool HasMap => GlobalData.IsGuitar || GlobalData.IsUkulele || GlobalData.IsKeyboard;

    static Vector2 MapSize =>
        GlobalData.IsKeyboard ? new(14000, 4500) : GlobalData.IsPrimary ? new(12000, 4096) : new(13000, 4500);

    Node? MapRoot => Node.GetBelow<StudyCourseUnlockController>()?.Node;

    public override void OnOpen()
    {
        ReportEntry();
        CreateWidgets();
        levelSelectWidget?.Node.Active = !GuideManager.IsPending(NavigationProgressDefine.flow1);
        ShowPlanButton();
        InitMap();
        if (GlobalData.justPurchasedProduct && app.playgroundManager.GetMapData(World) is { isLoaded: false })
            ShowPurchase();
        app.canvasManager.wishOrCollectionLastPanel = app.canvasManager.profileSwitchToTarget = panelTag;
    }

    public override void OnFrozen()
    {
        base.OnFrozen();
        manager.DisableMapControl();
    }

    public override void OnResume()
    {
        base.OnResume();
        manager.EnableMapControl();
        if (GlobalData.justPurchasedProduct)
            ShowPurchase();
    }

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
        base.OnCreate();
        manager = Node.Require<StudyMapManager>();
        Listen<PurchaseMessage>(_ =>
        {
            if (!isFrozen)
                ShowPurchase();
        });
        Listen<ReportAnsweredMessage>(answer =>
        {
            // The lesson was played while the server was away.
            if (answer.IsTo("progress/createOne") && !IsUnlocking)
                CollectUnlocks();
        });
        LoadBundleMap();
    }

    protected override void Update() => StepEntry();

    protected override void ReplaceMap()
    {
        MapRoot?.Destroy();
        LoadBundleMap();
        InitMap();
    }

    protected override void OnRequestAbandoned()
    {
        base.OnRequestAbandoned();
        if (awaitsLevelCourse)
            PostponeLevelUnlock();
    }

    void LoadBundleMap()
    {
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
        PlayMusic();
        CollectEntryActions();
        SetStatusToNormal();
        manager.Init(map);
    }

    void ShowPlanButton()
    {
        var myPlanButton = Node.Require<Button>("MyPlanButton");
        myPlanButton.OnClick.Add(OnMyPlanButtonClick);
        avatarWidget.Attach(myPlanButton.Node);
        myPlanButton.Node.AnchoredPosition = PlanButtonPlace;
    }

    void ShowPurchase()
    {
        app.playgroundManager.ChangeCourseLoadMap(MapName.StudyMap, () =>
        {
            GlobalData.justPurchasedProduct = false;
            if (!IsDestroyed)
            {
                manager.unlockController?.UpdateCourseItems(
                    StudyCourseUnlockController.UpdateCourseItemType.AccordingToData, isAnim: false);
            }
        });
    }
}
