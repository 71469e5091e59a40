namespace Vesk.App.Framework;

/// <summary>One entry of the content list. It keeps the entry as it was parsed, so unknown keys survive a rewrite.</summary>
[Scriptable]
public sealed class BundleDes(JsonTree entry)
{
    /// <summary>A hash is any version tag. One that begins like this is also the digest of the file.</summary>
    public const string DigestMark = "md5-";

    const string BaseModule = "base";

    public JsonTree getJsonNode() => entry;

    public string getPath() => entry["path"].Text;

    public string getHash() => entry["hash"].Text;

    public JsonTree? getModules() => entry["modules"] is { IsArray: true } modules ? modules : null;

    public bool isBase() => IsIn([BaseModule]);

    public long Size => entry["size"].AsLong;

    /// <summary>An entry that names no module belongs to the base.</summary>
    public bool IsIn(IReadOnlyCollection<string> modules) =>
        getModules() is { Count: > 0 } own ? own.Any(module => modules.Contains(module.Text)) : modules.Contains(BaseModule);

    /// <summary>False when the hash proves that these are not the file's bytes.</summary>
    public bool Accepts(byte[] bytes) => !getHash().StartsWith(DigestMark, StringComparison.Ordinal) || Proves(bytes);

    /// <summary>True when the hash proves that these are the file's bytes.</summary>
    public bool Proves(byte[] bytes) => getHash() == DigestMark + IOTools.MD5Bytes(bytes);
}
