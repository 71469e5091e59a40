/*
 * Holds the replies about the study plan as plain data, with no logic of its own. A plan nests
 * three deep: the plan lists days, each day lists its entries, and both lists go by the key
 * "lessons".
 */
namespace Vesk.App.Api;

// What the server says about the study plan. Field names are the JSON keys.

public sealed class Json_ListOneStudyPlanbyNameAndUserId
{
    public List<Json_DayContent> lessons = [];
    public string degree = "";

    /// <summary>The learner has bought its course.</summary>
    public bool isOwned;

    /// <summary>Nothing is left to learn on this instrument, in any grade.</summary>
    public bool isAllLearnt;
}

public sealed class Json_DayContent
{
    public List<Json_PlanContent> lessons = [];
    public string day = "";
    /// <summary>
    /// The marks of a day are text, unlike the bools of the plan itself, and start empty. Code that
    /// reads them has to compare strings and allow for an empty one.
    /// </summary>
    public string isPending = "";
    public string isTarget = "";
    public string isFinished = "";
    public string isCurrent = "";
    public string isCheckIn = "";
}

public sealed class Json_PlanContent
{
    public string lessonId = "";
    public string chineseName = "";
    public string status = "";
    public string lessonType = "";
    public string lessonOrderInCourse = "";
    public string courseOrderInMap = "";
    public string isPassed = "";
}

public sealed class Json_startInfo
{
    public bool isStarted;
    public string degree = "";
    public string courseName = "";
    public double started;
    public bool canRecall;
    public bool canDisplayStartBtn;
    /// <summary>
    /// Starts as an object, so allowDays reads as 0 rather than failing on null as long as nothing
    /// has been filled in.
    /// </summary>
    public Json_TuitionReturnPolicy tuitionReturnPolicy = new();
}

public sealed class Json_TuitionReturnPolicy
{
    public int allowDays;
}

public sealed class Json_studyPlanStartInfo
{
    public bool isStarted;
    public string courseName = "";
    public string degree = "";
}

public sealed class Json_StartOne
{
    public double started;
}

public sealed class Json_studyTarget
{
    public string mainTitle = "";
    public string subTitle = "";
    public string description = "";
}
