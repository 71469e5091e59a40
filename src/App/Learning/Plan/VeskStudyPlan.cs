namespace Vesk.App.Learning;

/// <summary>The lessons of the study map divided into days, as the server last sent them.</summary>
[Scriptable]
public sealed class VeskStudyPlan
{
    /// <summary>In the order of the days; null until the first plan arrives.</summary>
    public List<VeskPlanDay>? planDaysList;

    public Dictionary<string, VeskPlanLesson> allPlanLessonDict = [];
    public VeskPlanDay? targetPlanDay;
    public VeskPlanDay? currentPlanDay;

    /// <summary>The position of the current day in the list as it was sent.</summary>
    public int CurrentDayIndex;

    /// <summary>How many days were finished when the learner last looked at this plan; null before the first look.</summary>
    public int? seenDays;

    public bool isJustPassedOneStudyPlanDay;

    /// <summary>The learner has bought its course, or come so far that nothing is left to buy.</summary>
    public bool isOwned;

    /// <summary>Nothing is left to learn on this instrument, in any grade.</summary>
    public bool isAllLearnt;

    /// <summary>The plan must be fetched again before it is shown.</summary>
    public bool needRefresh = true;

    DateTime fetchedOn;

    /// <summary>Also true on the day after it was fetched, since the target moves on at midnight.</summary>
    public bool IsStale => needRefresh || fetchedOn != Today;

    public bool IsDone =>
        planDaysList is { Count: > 0 } days && days.TrueForAll(day => day.status == VeskPlanDay.Status.Finished);

    /// <summary>After the last grade comes the song book, and so it does when both are learnt.</summary>
    public static bool HasNextGrade => GlobalData.IsPrimary
        && UserManager.Instance is { me.showIntermediateDegree: true, plan.isAllLearnt: false };

    /// <summary>What to say to whoever has learnt everything in this grade.</summary>
    public static string EndTextId => HasNextGrade ? "991907" : "991908";

    static DateTime Today => Stage.Current.Clock.Now.Date;

    public void SetData(Json_ListOneStudyPlanbyNameAndUserId? plan)
    {
        if (plan is not { lessons.Count: > 0 })
        {
            AppLog.Error("data为空");
            return;
        }
        var knownLessons = allPlanLessonDict;
        allPlanLessonDict = [];
        targetPlanDay = null;
        currentPlanDay = null;
        CurrentDayIndex = 0;
        planDaysList = [.. plan.lessons.Select(ReadDay).OrderBy(day => day.order)];
        if (!allPlanLessonDict.Keys.Any(knownLessons.ContainsKey))
            seenDays = null;
        isOwned = plan.isOwned;
        isAllLearnt = plan.isAllLearnt;
        needRefresh = false;
        fetchedOn = Today;
    }

    public void SetData(Json_progress progress)
    {
        isJustPassedOneStudyPlanDay = ServerText.Flag(progress.isJustPassedOneStudyPlanDay);
        if (isJustPassedOneStudyPlanDay)
            (progress.lessonId == "" ? currentPlanDay : GetPlanDayByContentId(progress.lessonId))?.SetAllLessonsPass();
        needRefresh = true;
    }

    public VeskPlanDay? GetPlanDayByContentId(string? lessonId) =>
        string.IsNullOrEmpty(lessonId) ? null : allPlanLessonDict.GetValueOrDefault(lessonId)?.planDay;

    /// <summary>The lesson that completed the latest finished day; empty when no day is finished.</summary>
    public string GetCheckInLessonId() =>
        planDaysList?.Take(currentPlanDay?.order ?? 0).LastOrDefault(day => day.GetLastLesson()?.isPassed == true)
            ?.GetLastLessonId() ?? "";

    /// <summary>Whether the lesson is the last of its day.</summary>
    public bool CheckOpenClockIn(string lessonId)
    {
        if (planDaysList?.ElementAtOrDefault(IndexOfDayWith(lessonId)) is not { } day)
            return false;
        Logger.Log("login", $"当前课程id={lessonId} 当前课程所在的day={day.order}");
        foreach (var (index, lesson) in day.lessons.Index())
            Logger.Log("login", $"day的{index} 课程名={lesson.chineseName}");
        var name = allPlanLessonDict.GetValueOrDefault(lessonId)?.chineseName;
        Logger.Log("login", $"day的最后一个课程名={day.GetLastLesson()?.chineseName} 当前课程名={name}");
        return day.GetLastLesson()?.contentId == lessonId;
    }

    /// <summary>
    /// The position of a song's day, and the songs practised up to that day with this one. Without a plan both stay.
    /// </summary>
    public void GetPlanDay(string songId, ref int currentDayIndex, ref int practicedCount)
    {
        if (planDaysList is null)
            return;
        currentDayIndex = IndexOfDayWith(songId);
        practicedCount = planDaysList.Take(currentDayIndex + 1).SelectMany(day => day.lessons)
            .Count(lesson => lesson.type == "practice" && (lesson.isPassed || lesson.contentId == songId));
        Logger.Log("login", $"当前歌曲是否解锁：{allPlanLessonDict.GetValueOrDefault(songId)?.isPassed}");
    }

    int IndexOfDayWith(string lessonId) =>
        Math.Max(0, planDaysList?.FindLastIndex(day => day.lessons.Exists(lesson => lesson.contentId == lessonId)) ?? 0);

    VeskPlanDay ReadDay(Json_DayContent entry, int position)
    {
        var day = new VeskPlanDay();
        day.SetData(entry);
        if (ServerText.Flag(entry.isTarget))
            targetPlanDay = day;
        if (ServerText.Flag(entry.isCurrent))
        {
            currentPlanDay = day;
            CurrentDayIndex = position;
        }
        foreach (var lesson in entry.lessons)
            allPlanLessonDict[lesson.lessonId] = day.NewLesson(lesson);
        return day;
    }
}
