namespace Vesk.App.Learning;

/// <summary>One day of the study plan.</summary>
[Scriptable]
public sealed class VeskPlanDay
{
    /// <summary>The day's number, from 1.</summary>
    public int order;

    public Status status;
    public List<VeskPlanLesson> lessons = [];
    public bool isCheckIn;

    /// <summary>Also true for a day that was finished since the plan was fetched.</summary>
    public bool IsFinished => status == Status.Finished || GetLastLesson()?.isPassed == true;

    public enum Status { None = 0, Pending = 1, Finished = 2, Current = 3 }

    public void SetData(Json_DayContent data)
    {
        order = ServerText.Int(data.day);
        isCheckIn = ServerText.Flag(data.isCheckIn);
        status = ServerText.Flag(data.isPending) ? Status.Pending
            : ServerText.Flag(data.isFinished) ? Status.Finished
            : ServerText.Flag(data.isCurrent) ? Status.Current
            : Status.None;
        if (status == Status.None)
            AppLog.Error("状态有误");
        lessons = [.. data.lessons.Select(NewLesson).OrderBy(lesson => lesson.contentOrderInCourse)];
    }

    /// <summary>Picks the colour for this day's status; none for a day without one.</summary>
    public Color? ColorOfStatus(Color pending, Color finished, Color current)
    {
        Color? color = status switch
        {
            Status.Pending => pending,
            Status.Finished => finished,
            Status.Current => current,
            _ => null,
        };
        if (color == null)
            Logger.Error("状态有误");
        return color;
    }

    public void SetAllLessonsPass() => lessons.ForEach(lesson => lesson.isPassed = true);

    public VeskPlanLesson? GetFirstUnPassedLesson()
    {
        var first = lessons.Find(lesson => !lesson.isPassed);
        if (first is null)
            AppLog.Info("无未通过课程");
        return first;
    }

    public VeskPlanLesson? GetLastLesson() => lessons.LastOrDefault();

    public string GetLastLessonId() => GetLastLesson()?.contentId ?? "";

    internal VeskPlanLesson NewLesson(Json_PlanContent data)
    {
        var lesson = new VeskPlanLesson(this);
        lesson.SetData(data);
        return lesson;
    }
}
