namespace Vesk.App.Framework;

public sealed partial class ResLoader
{
    const string MusicalitySpecials = "Musicality/prefabs/special/";
    const string KeyboardSpecials = "keyboard/prefabs/special/";

    readonly Dictionary<string, object?> widgetObjectCache = [];

    /// <summary>The archive's first asset. Widgets are kept for the run; any other archive is let go soon after.</summary>
    public static object? LoadSync(string path)
    {
        var widgets = GetInstance().widgetObjectCache;
        if (widgets.TryGetValue(path, out var cached))
            return cached;
        var asset = LoadABWithDependencies(path) is { AssetNames: [var first, ..] } archive ? archive.Load(first) : null;
        if (path.Contains("widget", StringComparison.OrdinalIgnoreCase))
            widgets[path] = asset;
        else
            UnloadABLater(path);
        return asset;
    }

    /// <summary>Every asset of the archive by name; the archive stays loaded.</summary>
    public static Dictionary<string, object?> LoadAssetsSync(string path) =>
        LoadABWithDependencies(path) is { } archive ? archive.AssetNames.ToDictionary(name => name, archive.Load) : [];

    /// <summary>Puts it at the parent's pivot with a size delta of zero, so that a stretched template covers the parent.</summary>
    public static Node LoadAndInstantiate(string path, Node? parent)
    {
        Logger.Log(Tag, $"LoadAndInstantiate 10 :{path}");
        var template = RequireTemplate(path);
        Logger.Log(Tag, $"LoadAndInstantiate 20 :{path}");
        var node = Instantiate(template, parent);
        node.LocalPosition = node.SizeDelta = Vector2.Zero;
        return node;
    }

    public static Node LoadAndInstantiate_NoSetSizeDelta(string path, Node? parent)
    {
        var node = Instantiate(RequireTemplate(path), parent);
        node.LocalPosition = Vector2.Zero;
        return node;
    }

    public static Node LoadAndInstantiate_Special(string name, Node? parent) =>
        Instantiate(RequireTemplate(MusicalitySpecials + name), parent);

    public static Texture? LoadAndInstantiate_Img(string name) => LoadSync(MusicalitySpecials + name) as Texture;

    public static Template? LoadKeyboardPrefab(string name) => LoadSync(KeyboardSpecials + name) as Template;

    public static Node LoadKeyboardAndInstantiate(string name, Node? parent) =>
        Instantiate(RequireTemplate(KeyboardSpecials + name), parent);

    public static Texture? LoadKeyboardTexture(string name) => LoadSync(KeyboardSpecials + name) as Texture;

    public static AudioClip? LoadKeyboardNoteClip(string name) =>
        LoadSync($"keyboard/audioclips/playpianopanel/pianokey{name.Replace("#", "sharp")}") as AudioClip;

    public static AudioClip? LoadKeyboardOtherClip(string name) => LoadSync($"keyboard/audioclips/other/{name}") as AudioClip;

    static Template RequireTemplate(string path) =>
        LoadSync(path) as Template ?? throw new FileNotFoundException($"The content has no template {path}.");

    static Node Instantiate(Template template, Node? parent)
    {
        var node = template.Instantiate(parent ?? Stage.Current.Root);
        node.Rotation = 0;
        node.Scale = Vector2.One;
        return node;
    }
}
