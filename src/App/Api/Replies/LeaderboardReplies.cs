namespace Vesk.App.Api;

// What the server says about the leaderboards of songs and learners. Field names are the JSON keys.

public sealed class Json_Leaderboard
{
    public string name = "";
    public string displayName = "";
    public List<Json_LeaderboardSongInfo> leaderboard = [];
    public string desc = "";
    public string refreshDesc = "";
}

public sealed class Json_LeaderboardSongInfo : Json_Song
{
    public string sum = "";
    public bool isPaid;
    public string hint = "";
    public string squareImage = "";
}

public sealed class Json_LeaderboardSnapshot
{
    public List<Json_Leaderboard> leaderboardSnapshot = [];
}

public sealed class Json_leaderboardOfOnePractice
{
    public int playTimes;
    public Json_UserRanking userRanking = new();
    public List<Json_leaderboardInfo> leaderboard = [];
}

public sealed class Json_UserRanking
{
    public string rank = "";
    public string realRank = "";
    public string leadingRatio = "";
    public string highestScore = "";
}

public sealed class Json_leaderboardInfo
{
    public string score = "";
    public string nickname = "";
    public string rank = "";
    public string avatar = "";
    public string avatarFrame = "0";
    public string level = "";
    public List<Json_ProfileUserLevels> levels = [];
}

public sealed class Json_ProfileUserLevels
{
    public string chineseName = "";
    public int weight;
    public string instrumentName = "";
    public string degree = "";
}

public sealed class Json_ProfileUserAndRankAllData
{
    public Json_ProfileUserAndRankData lifetime = new();
    public Json_ProfileUserAndRankData thisWeek = new();
    public Json_ProfileUserAndRankData today = new();
}

public sealed class Json_ProfileUserAndRankData
{
    public List<Json_ProfileLeaderboard> leaderboard = [];
    public Json_ProfileUserRanking userRanking = new();
}

public sealed class Json_ProfileLeaderboard
{
    public int rank;
    public string nickname = "";
    public string avatar = "";
    public int avatarFrame;
    public string level = "";
    public int totalMusicCell;
    public int practiceCount;
    public int totalActiveTime;
    public string userId = "";
    public List<Json_ProfileUserLevels> levels = [];
}

public sealed class Json_ProfileUserRanking
{
    public int rank;
    public int realRank;
    public float leadingRatio;
    public int totalMusicCell;
    public int totalActiveTime;
    public int practiceCount;
}
