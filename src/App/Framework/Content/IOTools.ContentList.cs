namespace Vesk.App.Framework;

public static partial class IOTools
{
    /// <summary>
    /// The entries of a content list that belong to one of the modules, or all; missing when the text has none.
    /// </summary>
    [Scriptable]
    public static JsonTree ParseFiles(string? txt, IReadOnlyCollection<string>? modules = null)
    {
        var files = JsonTree.Parse(txt)["files"];
        if (!files.IsArray)
            return JsonTree.Missing;
        return modules is not { Count: > 0 }
            ? files
            : JsonTree.NewArray(files.Where(entry => new BundleDes(entry).IsIn(modules)));
    }

    [Scriptable]
    public static List<BundleDes> ParseDescriptions(string? txt, IReadOnlyCollection<string>? modules = null) =>
        [.. ParseFiles(txt, modules).Select(entry => new BundleDes(entry))];

    /// <summary>
    /// The entries of the remote list, but for optional ones, that the local list lacks or holds in another version.
    /// </summary>
    [Scriptable]
    public static JsonTree FindNewOrUpdated(JsonTree origin, JsonTree target)
    {
        var local = new Dictionary<string, string>();
        foreach (var entry in origin)
            local.TryAdd(entry["path"].Text, entry["hash"].Text);
        return JsonTree.NewArray(target.Where(entry =>
            entry["isOptional"] is not { IsBool: true, AsBool: true }
                && local.GetValueOrDefault(entry["path"].Text) != entry["hash"].Text));
    }
}
