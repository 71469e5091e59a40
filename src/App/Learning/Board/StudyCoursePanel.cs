using Vesk.App.Guidance;
using Vesk.App.Practice;

namespace Vesk.App.Learning;

/// <summary>The course board: one course of the study world, a card for each lesson.</summary>
public sealed class StudyCoursePanel : Panel
{
    /// <summary>The stored setting with the course from which the learner went to practise.</summary>
    public const string ReturnCourseKey = "StudyCourseOrder";

    public const string ReturnLessonKey = "latestLessonIndex";

    /// <summary>Seconds that the stars just won wait for the plan, which comes with the day's badge.</summary>
    const float PlanPatience = 2;

    public StudyCourseManager manager = null!;
    public Button button_back = null!;
    public Text titleText = null!;
    public Text lessonPointText = null!;
    public Node lessonParentTrans = null!;
    public VeskRotate[] gearRotateArr = [];
    public BoardRoller roller = null!;
    public Node nextButton = null!;

    /// <summary>The lesson last started from this board was a video.</summary>
    public bool clickVideo;

    InputField inputFieldXml_Mp3 = null!;

    static string PageName => $"课程板界面-{GlobalData.CurrentInstrument}";

    public static StudyCoursePanel? GetInstance() => Stage.Current.Live<StudyCoursePanel>();

    public override void OnOpen()
    {
        OnOpenTallyoLog();
        Tallyo.PageBegin(PageName);
        var colors = BoardColors.Current;
        Node.Require<Image>("bgs/OutImage").Color = Color.Rgb(colors.Ground);
        if (colors.Inner is { } inner)
            Node.Require<Image>("bgs/InnerImage").Color = Color.Rgb(inner);
        titleText.Color = Color.Rgb(colors.Title);
        foreach (var gear in gearRotateArr)
            gear.Node.Require<Image>().Color = colors.Gear;
        roller.Node.Require<Image>().Color = colors.Roller;
        app.isClickMatchPracticeBtn = false;
        app.userManager.OnLoadPlan += OnLoadPlan;
        app.playgroundManager.Abandoned += StayInCourse;
        manager = Node.Require<StudyCourseManager>();
        manager.Init();
        app.campaignManager.Check_20180501Survey();
    }

    public override void OnClose()
    {
        Tallyo.PageEnd(PageName);
        app.userManager.OnLoadPlan -= OnLoadPlan;
        app.playgroundManager.Abandoned -= StayInCourse;
    }

    public override void OnResume()
    {
        base.OnResume();
        Logger.Log("刷新界面");
    }

    /// <summary>Builds the cards and the points of the manager's course.</summary>
    public void Init()
    {
        var course = manager.courseData;
        var state = manager.courseState;
        var count = course.GetLessonCount();
        var returnLesson = StoredSettings.GetInt(ReturnLessonKey, -1);
        if (returnLesson >= 0)
        {
            // The app may have been closed on the way back, and this be another course.
            if (StoredSettings.GetString(ReturnCourseKey) == course.id)
                state.latestLessonIndex = Math.Min(returnLesson, Math.Max(count - 1, 0));
            StoredSettings.SetInt(ReturnLessonKey, -1);
        }
        titleText.Value = course.chineseName;
        var cards = lessonParentTrans.CopyFirstChild(count);
        var points = Node["LessonPoints"].CopyFirstChild(count);
        for (var order = 0; order < count; order++)
        {
            var card = cards[order].Require<StudyLessonItem>();
            card.Node.Name = $"lesson{order}";
            card.lessonPoint = points[order].Require<StudyLessonPoint>();
            card.InitView(manager, course.GetLessonData(order)!, state.GetLessonState(order)!);
            manager.itemList.Add(card);
        }
        manager.itemList.FirstOrDefault()?.PlayLessonVideosAnimation();
        if (app.userManager.plan.IsStale)
        {
            app.userManager.LoadPlan();
            After(PlanPatience, manager.scrollController.CheckStarAnim);
        }
        else
        {
            manager.scrollController.CheckStarAnim();
        }
        OfferTestFolder();
    }

    public void UpdateLessonPointText() =>
        lessonPointText.Value = $"{manager.currentShowLessonOrder + 1}/{manager.itemList.Count}";

    public void SetGearRotateState(bool isRotate)
    {
        foreach (var gear in gearRotateArr)
            gear.SetRotate(isRotate);
        roller.isTurning = isRotate;
    }

    /// <summary>
    /// Once the lesson in view is passed, the way to the next one moves: a button beside the card, or the way back.
    /// </summary>
    public void ShowWayOn()
    {
        var isPassed = manager.CurrentShowLessonItem?.lessonState.IsPassed == true;
        var isLast = manager.currentShowLessonOrder == manager.itemList.Count - 1;
        nextButton.Active = isPassed && !isLast;
        button_back.Node.Require<Idle>().Enabled = isPassed && isLast;
    }

    /// <summary>Where a store that opens over the board puts the coin balance, which the board itself never shows.</summary>
    public Vector2 SetPickWidgetRect() => new(-283.4f, -98);

    public void OnLoadPlan(Json_ListOneStudyPlanbyNameAndUserId data)
    {
        app.userManager.plan.SetData(data);
        manager.UpdateAllLessonItemsView();
        manager.scrollController.CheckStarAnim();
    }

    public void OnClickMatchPracticeBtn()
    {
        OnClickTallyoLog();
        app.isClickMatchPracticeBtn = true;
        StoredSettings.SetString(ReturnCourseKey, manager.courseData.id);
        StoredSettings.SetInt(ReturnLessonKey, manager.courseState.latestLessonIndex);
        app.playgroundManager.OnLoadCourseToMatch(MapName.PracticeMap, manager.courseData.accessory);
    }

    public void OnOKBtnClick()
    {
        if (inputFieldXml_Mp3.Text != "")
            StoredSettings.SetString(SongFiles.TestFolderKey, inputFieldXml_Mp3.Text);
    }

    public void CheckNavigationProgress()
    {
        if (GlobalData.IsIntermediate && GuideManager.IsPending(NavigationProgressDefine.firstchangeintermediate))
            GuideManager.MarkDone(NavigationProgressDefine.firstchangeintermediate);
    }

    void OnNextClick() => manager.scrollController.RollRight();

    void OnBackClick()
    {
        new LogRequest("CourseDuration").set("target", manager.courseData.id).set("action", "exit").send();
        app.isReturnFromStudyCourse = true;
        if (GlobalData.IsKeyboard && clickVideo && app.playgroundManager.IsMatch(MapName.StudyMap, 0, 0)
            && GlobalData.questionnaire is { isNewUser: true, isOnline: true, isSubmitted: false })
        {
            app.canvasManager.PushPanel(VeskPanel.QuestionnaireSurveyPanel);
        }
        else
        {
            app.canvasManager.SwitchToMapPanel();
        }
    }

    // The way to the practice world has changed the current map and course before it is known to lead anywhere.
    void StayInCourse()
    {
        if (!app.isClickMatchPracticeBtn)
            return;
        app.isClickMatchPracticeBtn = false;
        StoredSettings.SetInt(ReturnLessonKey, -1);
        app.playgroundManager.SetCurrentLesson(MapName.StudyMap, manager.courseData.order, manager.currentShowLessonOrder);
    }

    void OfferTestFolder()
    {
        inputFieldXml_Mp3 = Node.Require<InputField>("InputFieldFold");
        StoredSettings.SetString(SongFiles.TestFolderKey, inputFieldXml_Mp3.Text);
        inputFieldXml_Mp3.Node.Active = Node["ButtonOK"].Active = app.resServer != "" && app.isLoadResServer;
    }

    static void OnOpenTallyoLog() => GuideFunnel.StudyBoard.Report($"从地图进来的-{Funnels.Grade}");

    void OnClickTallyoLog()
    {
        var source = $"从{manager.courseData.order}站点匹配练习进来的";
        Funnels.Report(TallyoKey.Course, ("学习从匹配练习访问课程板", source), ("进入匹配练习", $"practice-{Funnels.Grade}"));
        GuideFunnel.PracticeBoard.Report(source);
    }
}
