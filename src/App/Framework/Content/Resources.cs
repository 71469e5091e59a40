namespace Vesk.App.Framework;

/// <summary>The assets that are built into the app: they need no manifest, and no content update replaces them.</summary>
public static class Resources
{
    internal const string Folder = "resources/";

    /// <summary>Null when there is no asset of that type at the path, such as "Logo/tavoLogo".</summary>
    public static T? Load<T>(string path) where T : class =>
        Open(Folder + ArchiveManifest.Normalise(path)) is { AssetNames: [var first, ..] } archive ? archive.Load<T>(first) : null;

    internal static Archive? Open(string name) =>
        Stage.Current.TryGet<LaunchOptions>() is { } options
            ? ResLoader.ReadArchive(name, IOTools.Combine(options.ContentFolder, name))
            : null;
}
