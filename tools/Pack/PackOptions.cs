namespace Vesk.Pack;

/// <summary>Where the content build reads and writes.</summary>
/// <param name="Media">What tools/Songs has rendered.</param>
public sealed record PackOptions(string Content, string Output, string Media)
{
    public string CacheFolder { get; init; } = Path.Combine(UserCache, "vesk", "pictures");

    /// <summary>The assemblies whose components templates may use.</summary>
    public IReadOnlyList<System.Reflection.Assembly> Assemblies { get; init; } =
        [typeof(Node).Assembly, typeof(App.Framework.ResLoader).Assembly];

    /// <summary>Further folders that are laid out like the content folder, such as the gallery's scenes.</summary>
    public IReadOnlyList<string> Additions { get; init; } = [];

    internal string[] Roots => [Content, Path.Combine(Media, "content"), .. Additions];

    internal string RenderedSounds => Path.Combine(Media, "sounds");

    static string UserCache => Environment.GetEnvironmentVariable("XDG_CACHE_HOME") is { Length: > 0 } folder
        ? folder
        : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), ".cache");

    /// <summary>The folders of the checkout that this program was built in.</summary>
    public static PackOptions OfCheckout()
    {
        var root = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(root.FullName, "Vesk.slnx")))
            root = root.Parent ?? throw new DirectoryNotFoundException($"No Vesk.slnx lies above {AppContext.BaseDirectory}.");
        var build = Path.Combine(root.FullName, "build");
        return new PackOptions(Path.Combine(root.FullName, "content"), Path.Combine(build, "content"),
            Path.Combine(build, "media"));
    }
}
