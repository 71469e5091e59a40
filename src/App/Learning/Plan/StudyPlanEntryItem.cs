using Vesk.App.Guidance;

namespace Vesk.App.Learning;

/// <summary>
/// The plan's start button: it opens the first lesson of the current day that is not passed yet. Once all are, it leads on.
/// </summary>
public sealed class StudyPlanEntryItem : VeskElement
{
    public Button button = null!;
    public Text text = null!;

    StudyPlanPanel panel = null!;

    public void Init(StudyPlanPanel panel)
    {
        this.panel = panel;
        button.OnClick.SafeAddListener(OnButtonClick);
        UpdateButtonText();
    }

    public void UpdateButtonText() =>
        text.Value = StrRes.GetText((panel.plan.targetPlanDay?.order - panel.plan.currentPlanDay?.order) switch
        {
            _ when panel.plan.IsDone => VeskStudyPlan.HasNextGrade ? "991909" : "991910",
            < 0 => "300306",
            > 0 => "300307",
            _ => "300305",
        });

    public void OnButtonClick()
    {
        OnClickTallyoLog();
        if (panel.IsOverHome)
            TallyoSender.Send_Click("首页-今日课程-去上课");
        if (GuideManager.IsPending(NavigationProgressDefine.studymap1))
        {
            LogSender.Send_Navigation("StudyMapFirstStation");
            GuideManager.MarkDone(NavigationProgressDefine.studymap1);
        }
        if (panel.plan.IsDone)
            GoOn();
        else if (app.playgroundManager.GetMapData(MapName.StudyMap)?.isLoaded == true)
            GoToTargetCourse();
        else
            app.playgroundManager.LoadMap(MapName.StudyMap, GoToTargetCourse);
    }

    public void GoToTargetCourse()
    {
        if (panel.plan.currentPlanDay is not { lessons.Count: > 0 } day)
        {
            Logger.Error("当前Day的Lesson数量有误");
            return;
        }
        var lesson = day.GetFirstUnPassedLesson();
        if (lesson == null)
            Logger.Error("目标课程为空");
        var world = app.playgroundManager;
        var course = lesson?.courseOrderInMap ?? 0;
        world.SetCurrentLesson(MapName.StudyMap, course, lesson?.contentOrderInCourse ?? 0);
        world.LoadCourse(course);
        new LogRequest("clickStudyPlanPanelStartButton")
            .set("target", world.GetCourseData()?.id ?? "").set("action", "toLesson").send();
    }

    void GoOn()
    {
        if (!VeskStudyPlan.HasNextGrade)
        {
            app.playgroundManager.LoadMap(MapName.PlayMap);
            return;
        }
        GlobalData.CurrentCourseGrade = CourseGrade.Intermediate;
        GlobalData.WriteCourseGradePrefs();
        if (panel.IsOverMap)
        {
            panel.PopMe();
            _ = new ChangeCourseMessage(CourseGrade.Intermediate);
        }
        else
        {
            app.playgroundManager.LoadMap(MapName.StudyMap);
        }
    }

    void OnClickTallyoLog()
    {
        var source = panel.IsOverHome ? "首页" : panel.IsOverMap ? "学习地图" : "";
        Funnels.CourseOpened($"从{source}-我的课时去上课进来的", "study");
        GuideFunnel.PlanStart.Send();
    }
}
