namespace Vesk.App.Api;

/// <summary>One song leaderboard.</summary>
public sealed class Http_PracticeLeaderboard : HttpOperate<Json_Leaderboard>
{
    public string userId = "";
    public string leaderboardName = "";

    public override string URL => "practice/leaderboard";
}

/// <summary>The ranking of one song.</summary>
public sealed class Http_leaderboardOfOnePractice : HttpOperate<Json_leaderboardOfOnePractice>
{
    public string userId = "";
    public string practiceId = "";
    public string latitude = "";
    public string longitude = "";

    public override string URL => "practice/leaderboardOfOnePractice";
    public override bool isPost => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>All song leaderboards.</summary>
public sealed class Http_PracticeLeaderboardSnapshot : HttpOperate<Json_LeaderboardSnapshot>
{
    public string userId = "";

    public override string URL => "practice/leaderboardSnapshot";
}

/// <summary>Profile leaderboards of practice time or music cells.</summary>
public sealed class Http_ProfileUserAndRankAllData : HttpOperate<Json_ProfileUserAndRankAllData>
{
    public string userId = "";
    public string leaderboardType = "";
    public bool _needToWaitReturnData = true;

    public override string URL => "user/leaderboard";
    public override bool needToWaitReturnData => _needToWaitReturnData;
}
