namespace Vesk.Server;

/// <summary>The folders of the checkout that this program was built in, for the server and the content tools.</summary>
public static class Checkout
{
    public static string Root { get; } = FindRoot();

    public static string Content => Path.Combine(Root, "content");

    /// <summary>What tools/Pack makes of the content.</summary>
    public static string Packed => Path.Combine(Root, "build", "content");

    /// <summary>What tools/Songs renders.</summary>
    public static string Media => Path.Combine(Root, "build", "media");

    /// <summary>Slow results, which all checkouts of a user share.</summary>
    public static string Cache => Path.Combine(
        Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is { Length: > 0 } chosen
            ? chosen
            : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), ".cache"),
        "vesk");

    static string FindRoot()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (folder is not null && !Directory.Exists(Path.Combine(folder.FullName, "content", "worlds")))
            folder = folder.Parent;

        return folder?.FullName ?? Environment.CurrentDirectory;
    }
}
