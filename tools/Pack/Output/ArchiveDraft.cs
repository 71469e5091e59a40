namespace Vesk.Pack;

/// <summary>The assets of one archive, each with a key that changes with it, so that bytes are only made when one did.</summary>
sealed class ArchiveDraft
{
    readonly List<(string Name, AssetKind Kind, string Key, Func<byte[]> Make)> assets = [];

    public HashSet<string> Dependencies { get; } = [];

    public string Key => Digest.Of(ArchiveFormat.Version + string.Concat(assets.Select(asset => $"/{asset.Name}:{asset.Key}")));

    public void Add(string name, AssetKind kind, byte[] bytes) => Add(name, kind, Digest.Of(bytes), () => bytes);

    public void Add(string name, AssetKind kind, string key, Func<byte[]> make) => assets.Add((name, kind, key, make));

    public byte[] ToBytes() =>
        ArchiveFormat.Write(assets.ConvertAll(asset => new ArchiveEntry(asset.Name, asset.Kind, asset.Make())));
}
