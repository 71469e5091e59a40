namespace Vesk.App.Learning;

/// <summary>A lesson of the study map as it stands in a day of the study plan.</summary>
[Scriptable]
public sealed class VeskPlanLesson(VeskPlanDay planDay)
{
    public VeskPlanDay planDay = planDay;
    public string contentId = "";
    public string chineseName = "";

    /// <summary>"video", "practice" or "game".</summary>
    public string type = "";

    public int contentOrderInCourse;
    public int courseOrderInMap;
    public bool isPassed;

    public void SetData(Json_PlanContent data)
    {
        contentId = data.lessonId;
        chineseName = data.chineseName;
        type = data.lessonType;
        contentOrderInCourse = ServerText.Int(data.lessonOrderInCourse);
        courseOrderInMap = ServerText.Int(data.courseOrderInMap);
        isPassed = ServerText.Flag(data.isPassed);
    }
}
