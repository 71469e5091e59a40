using System.Runtime.InteropServices;

namespace Vesk.App.Start;

/// <summary>The one entry point for hosts.</summary>
public static class VeskApp
{
    const uint RightsOfOthers = 0b_000_111_111;

    /// <summary>
    /// Puts the first scene on the current stage, whose devices the host has provided. From here on it only steps frames.
    /// </summary>
    public static void Launch(LaunchOptions options)
    {
        Prepare(options);
        var stage = Stage.Current;
        stage.Shared<Fonts>().Traditional = !AppConst.IsRegion_CN;
        var start = Resources.Load<Template>("Start")
            ?? throw new FileNotFoundException($"{options.ContentFolder} holds no packed content: run tools/Pack.");
        start.Instantiate(stage.Root);
    }

    /// <summary>Makes settings, texts and the log usable on the current stage, without starting anything.</summary>
    public static void Prepare(LaunchOptions options)
    {
        var stage = Stage.Current;
        if (!OperatingSystem.IsWindows())
            _ = WithholdRights(RightsOfOthers);
        stage.Provide(options);
        foreach (var path in new[] { options.DataFolder, options.DeviceFolder })
            AtomicFile.TryOpenFolder(path);
        stage.Provide<ITextTable>(new StrRes.TextTable());
    }

    /// <summary>What this process creates from now on is its owner's alone.</summary>
    [DllImport("libc", EntryPoint = "umask")]
    static extern uint WithholdRights(uint rights);
}
