namespace Vesk.Scene;

/// <summary>A file of named assets, each made when it is first asked for. Assets outlive the archive they came from.</summary>
public sealed class Archive
{
    readonly List<ArchiveEntry> entries;
    readonly AssetLibrary library;
    readonly Dictionary<string, object> loaded = [];

    /// <exception cref="InvalidDataException">The bytes are no whole archive of this version.</exception>
    public Archive(string name, ArraySegment<byte> bytes, AssetLibrary library)
    {
        Name = name;
        entries = ArchiveFormat.Read(bytes);
        this.library = library;
        AssetNames = entries.ConvertAll(entry => entry.Name);
    }

    public string Name { get; }

    /// <summary>In the archive's order; a template archive begins with its template.</summary>
    public IReadOnlyList<string> AssetNames { get; }

    public bool Contains(string name) => AssetNames.Contains(name);

    /// <summary>
    /// A <see cref="Template"/>, <see cref="Texture"/>, <see cref="SpriteAtlas"/>, sound or text; null without one.
    /// </summary>
    public object? Load(string name) => Load<object>(name);

    /// <summary>Null when there is no such asset or it is of another type. A picture is both texture and sprite.</summary>
    public T? Load<T>(string name) where T : class => (T?)Load(name, typeof(T));

    public List<T> LoadAll<T>() where T : class => [.. AssetNames.Select(Load<T>).OfType<T>()];

    public object? Load(string name, Type type)
    {
        var asset = name.Split('/', 2) is [var atlas, var sprite] ? Load<SpriteAtlas>(atlas)?.GetSprite(sprite) : Cached(name);
        if (asset is Sprite picture && type != typeof(Sprite))
            asset = picture.Texture;
        return type.IsInstanceOfType(asset) ? asset : null;
    }

    public override string ToString() => Name;

    object? Cached(string name)
    {
        if (loaded.TryGetValue(name, out var asset) && asset is not Sprite { Texture.IsDisposed: true })
            return asset;
        if (entries.Find(entry => entry.Name == name) is not { } entry)
            return null;
        try
        {
            return loaded[name] = Create(entry);
        }
        catch (Exception failure) when (failure is IOException or InvalidDataException or FormatException or ArgumentException)
        {
            Stage.Current.Warn($"The asset {name} in the archive {Name} is damaged: {failure.Message}");
            return null;
        }
    }

    object Create(ArchiveEntry entry) => entry.Kind switch
    {
        AssetKind.Template => new Template(entry.Name, TemplateCodec.Decode(entry.Bytes), library),
        AssetKind.Picture => CreateSprite(entry.Name, PackedPicture.Decode(entry.Bytes)),
        AssetKind.Atlas => new SpriteAtlas(new Archive(entry.Name, entry.Bytes, library)),
        AssetKind.Sound => AudioClip.FromEncoded(entry.Name, entry.Bytes),
        AssetKind.Text => new TextAsset(entry.Name, entry.Bytes.ToArray()),
        _ => throw new InvalidDataException($"unknown kind {entry.Kind}"),
    };

    Sprite CreateSprite(string name, PackedPicture picture) =>
        new(name, library.TextureOf(name, picture), picture.Density, picture.Border);
}
