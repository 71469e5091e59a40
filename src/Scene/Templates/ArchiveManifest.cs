namespace Vesk.Scene;

/// <summary>The names of all archives, each with every archive that it needs, directly or not.</summary>
public sealed class ArchiveManifest(IReadOnlyDictionary<string, string[]> dependencies)
{
    public const string AssetName = "manifest";

    public IEnumerable<string> Archives => dependencies.Keys;

    public bool Contains(string archive) => dependencies.ContainsKey(archive);

    public string[] DependenciesOf(string archive) => dependencies.GetValueOrDefault(archive, []);

    /// <summary>The form in which the manifest lists a name.</summary>
    public static string Normalise(string name) => name.ToLowerInvariant().Replace("#", "_sharp_");

    public static ArchiveManifest Parse(string text)
    {
        var dependencies = new Dictionary<string, string[]>();
        foreach (var line in text.Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            var names = line.Split('\t');
            dependencies[names[0]] = names[1..];
        }
        return new ArchiveManifest(dependencies);
    }

    public override string ToString() =>
        string.Concat(dependencies.Select(archive => string.Join('\t', archive.Value.Prepend(archive.Key)) + '\n'));
}
