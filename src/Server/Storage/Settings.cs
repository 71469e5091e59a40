namespace Vesk.Server;

/// <summary>What an operator may change, in the <see cref="SettingsFile"/>.</summary>
sealed record Settings
{
    public VersionInfo Version { get; init; } = new();

    public Dictionary<string, bool> Experiments { get; init; } = new()
    {
        ["giftbag"] = false,
        ["giftbagVideo"] = true,
        ["huaweiGitfBagTab"] = true,
    };

    public string AssistantWechat { get; init; } = "仅供演示";

    public string AssistantLine { get; init; } = "僅供示範";

    /// <summary>Output delays in milliseconds by the machine's model. On other machines the app measures.</summary>
    public Dictionary<string, int> DeviceDelays { get; init; } = [];

    /// <summary>Words for which a learner's remark on a song is not approved.</summary>
    public string[] BlockedWords { get; init; } = ["笨蛋", "白痴", "白癡", "去死", "滚开", "滾開"];

    /// <summary>The eight-digit numbers of the learners who may look at the song book of another day.</summary>
    public string[] Operators { get; init; } = [];

    /// <summary>Those who see which notes of a song have no fingering.</summary>
    public string[] ChordDebuggers { get; init; } = [];

    /// <summary>Those who may read the app's log in the app.</summary>
    public string[] LogReaders { get; init; } = [];

    /// <summary>The names by which the app knows what a learner may do.</summary>
    public IEnumerable<string> RolesOf(string number) =>
        from role in new[] { (Name: "AppOperator", Holders: Operators), (Name: "ChordDebuger", Holders: ChordDebuggers) }
        where role.Holders.Contains(number)
        select role.Name;
}

/// <summary>The answer to the app's version check.</summary>
sealed record VersionInfo(
    bool IsOffline = false,
    bool ForcedUpdate = false,
    bool RecommendedUpdate = false,
    string OfflineDescription = "",
    string ForcedUpdateDescription = "",
    string RecommendedUpdateDescription = "",
    string DownloadLink = "",
    string OfflineWebpage = "",
    string ForcedUpdateWebpage = "",
    string RecommendedUpdateWebpage = "");
