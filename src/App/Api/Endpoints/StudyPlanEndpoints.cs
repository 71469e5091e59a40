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

    public override string URL => "studyPlan/listOneByNameAndUserId";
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
