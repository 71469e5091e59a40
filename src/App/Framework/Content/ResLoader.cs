using System.Collections;

namespace Vesk.App.Framework;

/// <summary>
/// Loads archives with those they depend on, downloaded copies first, and lets go of them when nobody needs them.
/// </summary>
[Scriptable]
public sealed partial class ResLoader : Component
{
    const string Tag = "resloader";
    const string DataArchive = "base/data/config";

    // Seconds in which the next panel still finds what the closing one released.
    const double UnloadDelay = 0.7;

    readonly Dictionary<string, AB> name2Bundles = [];
    readonly AssetLibrary library = new(FindForTemplate);
    ArchiveManifest? manifest;
    Archive? dataBundle;

    [NotScriptable]
    public static AssetLibrary Library => GetInstance().library;

    public static IEnumerable<string> allBundles => Manifest.Archives;

    static ArchiveManifest Manifest => GetInstance().manifest ??= ReadManifest();

    static Dictionary<string, AB> Loaded => GetInstance().name2Bundles;

    public static ResLoader GetInstance() =>
        Stage.Current.Live<ResLoader>() ?? Stage.Current.Root.AddChild("ResLoader").Add<ResLoader>();

    public static void LoadManifest() => GetInstance().manifest = ReadManifest();

    public static bool ExistsBundle(string name) => Manifest.Contains(name.ToLowerInvariant());

    /// <summary>How many loads hold the archive; 0 when it isn't loaded.</summary>
    public static int CountOf(string name) => Loaded.GetValueOrDefault(ArchiveManifest.Normalise(name))?.refCount ?? 0;

    /// <summary>Null when no such archive exists. Loading one again doesn't raise its count.</summary>
    public static Archive? LoadABWithDependencies(string name)
    {
        Logger.Log(Tag, $"LoadABWithDependencies:{name}");
        name = ArchiveManifest.Normalise(name);
        if (Loaded.TryGetValue(name, out var known))
        {
            Logger.Log(Tag, "100");
            return known.assetBundle;
        }
        Logger.Log(Tag, "200");
        foreach (var dependency in Manifest.DependenciesOf(name))
        {
            if (Loaded.TryGetValue(dependency, out var shared))
                shared.refCount++;
            else
                Loaded[dependency] = new AB(PriorityLoadAB(dependency));
        }
        Logger.Log(Tag, "210");
        var record = Loaded[name] = new AB(PriorityLoadAB(name));
        Logger.Log(Tag, "230");
        return record.assetBundle;
    }

    public static Archive? GetDataBundle() => GetInstance().dataBundle ??= LoadABWithDependencies(DataArchive);

    /// <summary>
    /// Lets go of the archive, whatever its count, and of the dependencies that only it held. Assets taken from them live on.
    /// </summary>
    public static void UnloadBundle(string? name)
    {
        name = ArchiveManifest.Normalise(name ?? "");
        if (!Loaded.ContainsKey(name))
            return;
        List<string> released = [name];
        foreach (var dependency in Manifest.DependenciesOf(name))
        {
            if (Loaded.TryGetValue(dependency, out var shared) && --shared.refCount <= 0)
                released.Add(dependency);
        }
        foreach (var archive in released.Where(archive => !archive.Contains("fonts")))
            Loaded.Remove(archive);
    }

    public static void UnloadABLater(string? name)
    {
        if (!string.IsNullOrEmpty(name))
            GetInstance().StartRoutine(UnloadLater(name));
    }

    static IEnumerator UnloadLater(string name)
    {
        yield return Wait.Seconds(UnloadDelay);
        DropPassingAtlases();
        UnloadBundle(name);
    }

    static ArchiveManifest ReadManifest() => ArchiveManifest.Parse(
        PriorityLoadAB(UConfig.BundlesPlatform)?.Load<TextAsset>(ArchiveManifest.AssetName)?.Text ?? "");

    // A template may first be instantiated long after its archive and dependencies were let go.
    static Archive? FindForTemplate(string name) =>
        name.StartsWith(Resources.Folder, StringComparison.Ordinal)
            ? Resources.Open(name)
            : Loaded.GetValueOrDefault(name)?.assetBundle ?? PriorityLoadAB(name);
}
