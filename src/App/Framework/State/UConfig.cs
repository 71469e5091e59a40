namespace Vesk.App.Framework;

/// <summary>The shipped configuration file, and the places of content and data.</summary>
public static class UConfig
{
    public const string FileList = "__files.json";
    public const string BundlesPlatform = "android";
    public const string LuaScriptFileName = "_ldata.s.z";

    static State Run => Stage.Current.Shared<State>();

    /// <summary>Missing until start-up has read the file.</summary>
    public static JsonTree Config => Run.Config;

    public static bool EnableUpdate => Config["EnableUpdate"].AsBool;

    public static string ContentFolder => LaunchOptions.Current.ContentFolder;
    public static string DataFolder => LaunchOptions.Current.DataFolder;

    /// <summary>Where downloaded archives and their list are kept.</summary>
    public static string BundlesFolder => $"{DataFolder}/{BundlesPlatform}";

    public static string FileList_PersistentPath => $"{BundlesFolder}/{FileList}";

    /// <summary>Where the content archives of the user's region are, by the link that the game server gives.</summary>
    public static string ContentServer(string link) =>
        Config["ResServer"].Text is { Length: > 0 } configured ? configured : $"{link}/{AppConst.Region}/{BundlesPlatform}";

    public static string GetStreamingAssetsUrl() => IOTools.AddressOf(ContentFolder).TrimEnd('/');

    public static string GetStreamingAssetsPlatformUrl() => $"{GetStreamingAssetsUrl()}/{BundlesPlatform}";

    public static void SetConfig(string str) => Run.Config = JsonTree.Parse(str);

    public static string GetServerName() => Config["Server"].Text.Replace("$Region", AppConst.Region);

    public static JsonTree GetServerConfig() => Config[GetServerName()];

    sealed class State
    {
        public JsonTree Config = JsonTree.Missing;
    }
}
