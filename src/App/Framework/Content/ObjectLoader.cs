namespace Vesk.App.Framework;

/// <summary>Holds named groups of assets and objects that a template sets and code picks from.</summary>
[Scriptable]
public sealed class ObjectLoader : Component
{
    public Group[] groups = [new()];

    public object? GetObject(string name) => groups is [var first, ..] ? GetObject(first.groupName, name) : null;

    public object? GetObject(string groupName, string name) =>
        Named(groupName).SelectMany(group => group.objects).FirstOrDefault(item => NameOf(item) == name);

    public object? GetObject(string groupName, int index) =>
        Named(groupName).FirstOrDefault(group => index >= 0 && index < group.objects.Length)?.objects[index];

    IEnumerable<Group> Named(string groupName) => groups.Where(group => group.groupName == groupName);

    // Assets give their name as their text.
    static string? NameOf(object? item) => item switch
    {
        Node node => node.Name,
        Texture texture => texture.Name,
        _ => item?.ToString(),
    };

    public sealed class Group
    {
        public string groupName = "Group0";
        public object?[] objects = [null];
    }
}
