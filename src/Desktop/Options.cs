using Vesk.App.Framework;
using Vesk.Protocol;

namespace Vesk.Desktop;

/// <summary>What the command line says.</summary>
sealed record Options
{
    public const string Usage =
        "usage: Vesk.Desktop [--data DIR] [--installation NAME] [--content DIR] [--region CN|TW|HK] [--frames N]";

    /// <summary>Holds the learner's files and, in a folder of its own, those of the local server.</summary>
    public string DataFolder { get; init; } = UsualDataFolder;

    public string ContentFolder { get; init; } = ShippedContent();

    /// <summary>The app's own folder in the data folder. Under another name it begins empty, with the same server.</summary>
    public string Installation { get; init; } = "app";

    /// <summary>Replaces that of the system.</summary>
    public string? Region { get; init; }

    /// <summary>Ends the app after this many frames, for measuring its start.</summary>
    public int? Frames { get; init; }

    static string UsualDataFolder => Path.GetDirectoryName(ServerLauncher.DefaultDataFolder)!;

    /// <summary>Null when an argument is not understood.</summary>
    public static Options? Parse(string[] arguments) => arguments.Chunk(2).Aggregate<string[], Options?>(new(), Apply);

    public LaunchOptions ToLaunchOptions() => new(ContentFolder, Path.Combine(DataFolder, Installation))
    {
        Region = Region ?? SystemRegion.Read(),
        IsRegionOfSystem = Region is null,
        DeviceModel = MachineModel.Read(),
        LocalServer = new ServerLauncher(Path.Combine(DataFolder, "server")),
        DeviceFolder = Path.Combine(DataFolder, "device"),
    };

    static Options? Apply(Options? options, string[] pair) => pair switch
    {
        _ when options is null => null,
        ["--data", var folder] => options with { DataFolder = Path.GetFullPath(folder) },
        ["--content", var folder] => options with { ContentFolder = Path.GetFullPath(folder) },
        ["--installation", var name] => options with { Installation = name },
        ["--region", var region] => options with { Region = region.ToUpperInvariant() },
        ["--frames", var text] when int.TryParse(text, out var frames) => options with { Frames = frames },
        _ => null,
    };

    /// <summary>The content lies beside an installed program, and four folders up in a build.</summary>
    static string ShippedContent()
    {
        var installed = Path.Combine(AppContext.BaseDirectory, "content");
        return Directory.Exists(installed) ? installed : Path.GetFullPath("../../../../content", AppContext.BaseDirectory);
    }
}
