namespace Vesk.App.Learning;

/// <summary>A course's station on a map: a tap loads the course and opens it, or its preview while it is closed.</summary>
public class CourseItem : VeskElement
{
    protected int order;

    /// <summary>Null on the study map, which gives only the order.</summary>
    protected VeskCourse? courseData;

    public int getOrder => order;

    public virtual void Init(int order)
    {
        this.order = order;
        Node.GetBelow<Button>()?.OnClick.SafeAddListener(OnCourseButtonClick);
    }

    public void Init(int order, VeskCourse course)
    {
        Init(order);
        courseData = course;
    }

    public void GuideButtonClick() => OnCourseButtonClick();

    public void OnCourseButtonClick()
    {
        OnClickTallyoLog();
        // A search whose album never opened may have left its parameter behind.
        app.canvasManager.clearParam();
        app.playgroundManager.LoadCourse(order, OnLoadCourse);
    }

    public virtual void OnLoadCourse()
    {
        var playground = app.playgroundManager;
        if (IsDestroyed || playground.GetCourseData() is not { } course)
            return;
        var alwaysOpens = course.type is CourseType.PracticeIsland or CourseType.PlayIsland or CourseType.Seminar;
        if (!alwaysOpens && playground.GetCourseState()?.isEnabled != true)
        {
            TallyoSender.Send_Click(Funnels.CourseEvent, $"{course.chineseName}/未解锁");
            app.canvasManager.PushPanel(VeskPanel.SpoilerPanel);
            return;
        }
        GrowCourse();
        app.canvasManager.SwitchToCoursePanel();
        if (playground.GetMapName() == $"{GlobalData.CurrentInstrument}StudyMap")
            new LogRequest("CourseDuration").set("target", course.id).set("action", "enter").send();
        TallyoSender.Send_Click(Funnels.CourseEvent, $"{course.chineseName}/已解锁");
    }

    /// <summary>The course's screen grows out of the station's pick, whose number lies on its colour.</summary>
    protected virtual void GrowCourse()
    {
        if (Node.Find("Number") is { } number)
            app.canvasManager.GrowFrom(Node.Find("Image") ?? Node, number, 0.25f, Ease.InQuad);
    }

    void OnClickTallyoLog()
    {
        var world = app.canvasManager.Contains(VeskPanel.PracticeMapPanel) ? "practice"
            : app.canvasManager.Contains(VeskPanel.StudyMapPanel) ? "study"
            : "";
        Funnels.CourseOpened($"从地图{order}站点进来的", world);
        if (GlobalData.IsKeyboard)
            TallyoSender.Send_Entry(TallyoEventID.StudyPiano, "学习地图点击站点");
    }
}
