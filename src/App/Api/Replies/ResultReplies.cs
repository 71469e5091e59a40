namespace Vesk.App.Api;

// What the server says about lesson results and practice logs. Field names are the JSON keys.

public sealed class Json_progress
{
    public string lessonType = "";
    public string lessonId = "";

    /// <summary>The map to which the lesson belongs.</summary>
    public string mapName = "";

    public string isFirstTimePassingThisPractice = "";
    public string leadingRatio = "";
    public string musicCellChange = "";
    public Json_NewLevelInfo newLevelInfo = new();
    public string isReachedNewLevel = "";
    public List<Json_courses> enabledCourses = [];
    public string isJustPassedOneStudyPlanDay = "";
    public string isJustLearntAll = "";
    public List<Json_BiscuitTransaction> biscuitTransactions = [];
    public Json_UserAssetsInfo? userAssetsInfo;
}

public sealed class Json_courses
{
    public string type = "";
    public string order = "";
    public string description = "";
}

public sealed class Json_BiscuitTransaction
{
    public int amount;
    public string memo = "";

    public bool IsLessonBiscuit => memo == "lesson";
    public bool IsCourseBiscuit => memo == "newLevel";
}

public sealed class Json_createOneActiveTime;

public sealed class Json_PracticeTimesLog;

public sealed class Json_createOneLastWord
{
    public string userId = "";
    public string practiceId = "";
    public string practiceProgress = "";
    public string payload = "";
    public string sentimentNegative = "";
    public string sensitivePolitics = "";
    public string sensitivePornography = "";
    public string deleted = "";
    public string approved = "";
    public string lastWordType = "";
}

public sealed class Json_listByPracticeId
{
    public List<Json_fake> successLastWord = [];
    public List<Json_fake> failLastWord = [];
}

public sealed class Json_fake
{
    public string userId = "";
    public string userAvatar = "";
    public string avatarFrame = "0";
    public string practiceProgress = "";
    public string lastWordType = "";
    public string payload = "";
}
