using Vesk.App.Guidance;
using Vesk.App.Store;

namespace Vesk.App.Learning;

// What is pending for the learner on entry (unlocks, guides, pushes) plays one at a time, in a fixed order.
public sealed partial class StudyMapPanel
{
    public const string PlanPushDateKey = "PushPlanPanelDate";

    bool needUnlockLevel;
    bool needUnlockCourse;
    bool needGuide_flow1;
    bool needGuide_studyMap1;
    bool needPushStudyPlanPanel;
    bool needPushGiftBagPanel;
    bool needIntermediateAnim;
    bool isShowChangeBtn;
    bool awaitsLevelCourse;

    public enum StudyMapPanelState
    {
        Normal = 0,
        UnlockingLevel = 1,
        UnlockingCourse = 2,
        Guiding_Flow1 = 3,
        Guiding_StudyMap1 = 4,
        InGiftPanel = 5,
        InStudyPlanPanel = 6,
        IntermediateCourseAnim = 7,
    }

    public StudyMapPanelState state { get; private set; }

    bool IsUnlocking => state is StudyMapPanelState.UnlockingLevel or StudyMapPanelState.UnlockingCourse;

    int NewCourseOrder => ServerText.Int(app.playgroundManager.newEnabledCourses[0].order);

    int UncountedBiscuits => app.playgroundManager.GetMapData()?.coursePassAddBiscuit ?? 0;

    public void SetStatusToNormal() => state = StudyMapPanelState.Normal;

    /// <summary>Counts up what was won with the last station, unless the splash of a new level has done that.</summary>
    public void CountBiscuits() => biscuitsCoinWidget.PlayAddBiscuitEffect(UncountedBiscuits, true);

    static bool Take(ref bool need)
    {
        var wasNeeded = need;
        need = false;
        return wasNeeded;
    }

    void CollectEntryActions()
    {
        CollectUnlocks();
        needGuide_flow1 = GuideManager.IsPending(NavigationProgressDefine.flow1);
        needGuide_studyMap1 = GuideManager.IsPending(NavigationProgressDefine.studymap1);
        needPushStudyPlanPanel = GuideManager.IsPending(NavigationProgressDefine.studyMapTeaching);
        needPushGiftBagPanel = GuideManager.IsPending(NavigationProgressDefine.studyMapGift);
        needIntermediateAnim = GuideManager.IsPending(NavigationProgressDefine.firstchangeintermediate);
    }

    void CollectUnlocks()
    {
        app.playgroundManager.RecallNews();
        var isReachedNewLevel = app.userManager.me?.isReachedNewLevel == true;
        needUnlockCourse = app.playgroundManager.newEnabledCourses.Count > 0 && MapRoot is not null;
        needUnlockLevel = needUnlockCourse && isReachedNewLevel;
        Logger.Log($"needUnlockLevel{needUnlockLevel}\napp.userManager.me.isReachedNewLevel{isReachedNewLevel}");
    }

    void StepEntry()
    {
        switch (state)
        {
            case StudyMapPanelState.Normal:
                StartNextEntryAction();
                break;
            case StudyMapPanelState.Guiding_Flow1
                when !isShowChangeBtn && !GuideManager.IsPending(NavigationProgressDefine.flow1):
                isShowChangeBtn = true;
                levelSelectWidget?.Node.Active = true;
                break;
            case StudyMapPanelState.InGiftPanel or StudyMapPanelState.InStudyPlanPanel
                when app.canvasManager.CheckTopPanel(panelTag):
                SetStatusToNormal();
                break;
        }
    }

    void StartNextEntryAction()
    {
        if (Take(ref needUnlockLevel))
            UnlockNewLevel();
        else if (Take(ref needUnlockCourse))
            UnlockNewCourse();
        else if (GlobalData.IsPrimary && Take(ref needGuide_flow1))
            StartFirstVisitGuide();
        else if (GlobalData.IsIntermediate && Take(ref needIntermediateAnim))
            StartIntermediateIntroduction();
        else if (Take(ref needGuide_studyMap1))
            StartFirstStationGuide();
        else if (Take(ref needPushStudyPlanPanel))
            PushStudyPlan();
        else if (Take(ref needPushGiftBagPanel) && GuideManager.IsPending(NavigationProgressDefine.studyMapGift))
            PushGiftBag();
        else if (UncountedBiscuits > 0 && app.playgroundManager.newEnabledCourses.Count == 0)
            CountBiscuits();
        else if (!biscuitsCoinWidget.IsCounting && app.playgroundManager.TakeLearntAll(MapName.StudyMap))
            MessageBox.Tell(VeskStudyPlan.EndTextId);
    }

    void UnlockNewLevel()
    {
        Logger.Log("解锁level");
        state = StudyMapPanelState.UnlockingLevel;
        if (!app.resourceManager.isLevelImageLoaded)
        {
            AppLog.Error("LoadingLevelImageFail");
            PostponeLevelUnlock();
            return;
        }
        var levelOrder = app.userManager.me?.MyLevel?.levelNum ?? 0;
        var courseOrder = NewCourseOrder;
        awaitsLevelCourse = true;

        // The splash names the last lessons, which may have been learnt before the app was started.
        if (app.playgroundManager.GetCourseData(MapName.StudyMap, courseOrder - 1) is { Lessons.Count: 0 })
            app.playgroundManager.LoadCourse(courseOrder - 1, LoadNewCourse);
        else
            LoadNewCourse();

        void LoadNewCourse() => app.playgroundManager.LoadCourse(courseOrder, () =>
        {
            awaitsLevelCourse = false;
            if (!IsDestroyed && manager.unlockController?.UnlockLevel(levelOrder, courseOrder, SetStatusToNormal) != true)
                PostponeLevelUnlock();
        });
    }

    // The course waits too: its unlock clears the list by which the next visit tries the level again.
    void PostponeLevelUnlock()
    {
        AppLog.Warn("The new level is left for the next visit.");
        awaitsLevelCourse = false;
        needUnlockCourse = false;
        SetStatusToNormal();
    }

    void UnlockNewCourse()
    {
        state = StudyMapPanelState.UnlockingCourse;
        manager.unlockController?.UnlockCourse(NewCourseOrder, SetStatusToNormal);
    }

    void StartFirstVisitGuide()
    {
        levelSelectWidget?.Node.Active = false;
        state = StudyMapPanelState.Guiding_Flow1;
        app.guideManager.GuideItem.Maps.StudyMapPanelFlowGuide(manager, levelSelectWidget);
    }

    void StartIntermediateIntroduction()
    {
        app.guideManager.GuideItem.Maps.IntermediateStudyMapPanelGuide(manager);
        if (Take(ref needGuide_studyMap1))
            StartFirstStationGuide();
    }

    void StartFirstStationGuide()
    {
        levelSelectWidget?.Node.Active = true;
        state = StudyMapPanelState.Guiding_StudyMap1;
        app.guideManager.GuideItem.Maps.StudyMapPanelGuide1(manager);
    }

    void PushStudyPlan()
    {
        state = StudyMapPanelState.InStudyPlanPanel;
        app.canvasManager.PushPanel(VeskPanel.StudyPlanPanel);
        TallyoSender.Send_Click(TallyoEventID.ProsonalPeriod, "点击\"去上课\"");
        StoredSettings.SetString(PlanPushDateKey, Clock.Now.ToString("d"));
    }

    void PushGiftBag()
    {
        GiftBagPanel.Open();
        state = StudyMapPanelState.InGiftPanel;
        LogSender.Send_Pakage($"学习地图-{GlobalData.CurrentCourseGrade}", "被动访问");
        TallyoSender.Send_Event_Key_Value(TallyoEventID.Package, "passiveAccess", "学习地图");
    }
}
