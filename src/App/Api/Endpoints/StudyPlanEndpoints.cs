namespace Vesk.App.Api;

/// <summary>The start state of a study plan.</summary>
public sealed class Http_studyPlanGetStartInfo : HttpOperate<Json_startInfo>
{
    public string userId = "";
    public string studyPlanDegree = "";

    public override string URL => "studyPlan/getStartInfo";
}

/// <summary>The user's study plan.</summary>
public sealed class Http_ListOneStudyPlanbyNameAndUserId : HttpOperate<Json_ListOneStudyPlanbyNameAndUserId>
{
    public string name = "";
    public string userId = "";

    bool isQuiet;

    public override string URL => "studyPlan/listOneByNameAndUserId";
    public override bool needToWaitReturnData => !isQuiet;

    /// <summary>Renews a plan without a sign of it. While the server is away, the one on show stays.</summary>
    public void SendQuietly(Action<Json_ListOneStudyPlanbyNameAndUserId> onPlan)
    {
        isQuiet = true;
        SetOnNetError(() => { });
        Send(onPlan);
    }
}

/// <summary>Withdraws a started study plan.</summary>
public sealed class Http_studyPlanRecallOne : HttpOperate<Json_startInfo>
{
    public string userId = "";
    public string studyPlanDegree = "";

    public override string URL => "studyPlan/recallOne";
    public override bool isPost => true;
}

/// <summary>Starts a study plan.</summary>
public sealed class Http_StudyPlanStartOne : HttpOperate<Json_startInfo>
{
    public string userId = "";
    public string studyPlanDegree = "";

    public override string URL => "studyPlan/startOne";
    public override bool isPost => true;
}
