namespace Vesk.App.Framework;

public sealed partial class ResLoader
{
    const string AtlasTag = "atlas";

    readonly Dictionary<string, SpriteAtlas> atlases = [];
    readonly Dictionary<string, Archive?> atlasArchives = [];
    List<string> atlasPaths = [];

    public static void ParseAtlas(List<BundleDes> list) =>
        GetInstance().atlasPaths = [.. list.Select(entry => entry.getPath()).Where(path => path.Contains("/atlases/"))];

    public static bool ExistsAtlas(string path) =>
        GetInstance().atlasPaths.Exists(known => path.Contains(known) || known.Contains(path));

    /// <summary>
    /// Answers with a common atlas or one of the current instrument; not at all when the content list has none.
    /// </summary>
    public static void onRequestAtlas(string atlasName, Action<SpriteAtlas> onLoad)
    {
        var atlases = GetInstance().atlases;
        if (!atlases.ContainsKey(atlasName))
        {
            LoadAtlas(IsCommon(atlasName)
                ? $"/res/atlases/base/{atlasName}"
                : $"/res/atlases/{GlobalData.CurrentInstrument}/{atlasName}".ToLowerInvariant());
        }
        if (atlases.TryGetValue(atlasName, out var atlas))
            onLoad(atlas);
    }

    static bool IsCommon(string atlasName) => atlasName.Contains("common", StringComparison.OrdinalIgnoreCase);

    static void LoadAtlas(string path)
    {
        if (!ExistsAtlas(path))
            return;
        var loader = GetInstance();
        if (!loader.atlasArchives.TryGetValue(path, out var archive))
            archive = loader.atlasArchives[path] = PriorityLoadAB(path);
        if (archive is { AssetNames: [var key, ..] } && archive.Load<SpriteAtlas>(key) is { } atlas
            && loader.atlases.TryAdd(key, atlas))
        {
            Logger.Log(AtlasTag, $"resgisterred:{key}");
        }
        UnloadABLater(path);
    }

    static void DropPassingAtlases()
    {
        var atlases = GetInstance().atlases;
        foreach (var name in atlases.Keys.Where(name => !IsCommon(name)).ToList())
        {
            atlases.Remove(name);
            Logger.Log(AtlasTag, $"remove atlas:{name}");
        }
    }
}
