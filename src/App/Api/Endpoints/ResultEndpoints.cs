namespace Vesk.App.Api;

/// <summary>Reports the time spent in a practice or score-reading session.</summary>
public sealed class Http_createOneActiveTime : HttpOperate<Json_createOneActiveTime>
{
    public string userId = "";
    public string lessonId = "";
    public string started = "";
    public string duration = "";
    public string mode = "";

    public override string URL => "activeTime/createOneActiveTime";
    public override bool isPost => true;
    public override bool mustArrive => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>Posts a comment on the score screen of a song.</summary>
public sealed class Http_createOneLastWord : HttpOperate<Json_createOneLastWord>
{
    public string userId = "";
    public string practiceId = "";
    public string practiceProgress = "";
    public string lastWordType = "";
    public string payload = "";

    public override string URL => "lastWord/createOne";
    public override bool isPost => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>Reports how often a song was played in a session.</summary>
public sealed class Http_PracticeTimesLog : HttpOperate<Json_PracticeTimesLog>
{
    public string userId = "";
    public string lessonType = "";
    public string lessonId = "";
    public string count = "";

    public override string URL => "practiceTimesLog/createOne";
    public override bool isPost => true;
    public override bool mustArrive => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>Reports a lesson result.</summary>
public sealed class Http_createOne_progress : HttpOperate<Json_progress>
{
    public string userId = "";
    public string lessonType = "";
    public string lessonId = "";
    public string pitch = "";
    public string rhythm = "";
    public string progress = "";
    public string score = "";
    public string duration = "";
    public string studyPlanName = "";
    public string musicCell = "";
    public string isFromChallenge = "";
    public string courseId = "";

    public override string URL => "progress/createOne";
    public override bool isPost => true;
    public override bool mustArrive => true;
    public override bool needToWaitReturnData => false;
}
