namespace Vesk.App.Learning;

/// <summary>
/// What a study map has still to celebrate with a learner. It lies on the disk until that map opens, since the app may be closed on
/// the result.
/// </summary>
[Scriptable]
public sealed class MapNews
{
    const string Key = "MapNews";

    public List<Json_courses> enabledCourses = [];
    public bool isReachedNewLevel;
    public bool isJustLearntAll;

    /// <summary>What a finished course has brought.</summary>
    public int biscuits;

    /// <summary>Null when there is nothing. It is given once.</summary>
    public static MapNews? Take(string mapName)
    {
        var key = KeyOf(ServerInterface.getUserId(), mapName);
        if (!StoredSettings.HasKey(key))
            return null;
        var news = Read(key);
        StoredSettings.DeleteKey(key);
        return news;
    }

    /// <summary>Adds what a result has brought, perhaps one of an earlier run.</summary>
    internal static void Keep(ReportAnsweredMessage answer)
    {
        if (!answer.IsTaken || !answer.IsTo("progress/createOne"))
            return;
        var result = JsonTree.Parse(answer.Reply)["payload"].To<Json_progress>();
        var biscuits = result.biscuitTransactions.Find(transaction => transaction.IsCourseBiscuit)?.amount ?? 0;
        if (biscuits == 0 && result.enabledCourses.Count == 0 && !ServerText.Flag(result.isJustLearntAll))
            return;

        var key = KeyOf(answer.UserId, result.mapName);
        var news = Read(key);
        news.biscuits = Math.Max(news.biscuits, biscuits);
        news.isReachedNewLevel |= ServerText.Flag(result.isReachedNewLevel);
        news.isJustLearntAll |= ServerText.Flag(result.isJustLearntAll);
        if (result.enabledCourses.Count > 0)
            news.enabledCourses = result.enabledCourses;
        StoredSettings.SetString(key, JsonTree.From(news).ToString());
    }

    internal static void DeleteAllOf(string learner) => StoredSettings.DeleteKeys(KeyOf(learner, ""));

    static string KeyOf(string learner, string mapName) => $"{Key}-{learner}-{mapName}";

    static MapNews Read(string key) => JsonTree.Parse(StoredSettings.GetString(key)).To<MapNews>();
}
