/*
 * Forms the tree of a template's objects and finds the object that a written path means. Resolve
 * chooses the starting point, Search tries a path at an object and then below it, and Follow walks
 * it step by step. A failed Resolve ends in UnknownChild, which offers paths for comparison.
 */
namespace Vesk.Pack;

/// <summary>An object of a template whose place and components are known, and whose fields are yet to be compiled.</summary>
sealed class DraftNode(int index, string name, DraftNode? parent)
{
    public int Index => index;

    public string Name => name;

    public DraftNode? Parent => parent;

    public List<DraftNode> Children { get; } = [];

    public List<(Type Type, Element Element)> Components { get; } = [];

    public DraftNode Root => parent?.Root ?? this;

    public IEnumerable<DraftNode> SelfAndAncestors => (parent?.SelfAndAncestors ?? []).Prepend(this);

    IEnumerable<DraftNode> Descendants => Children.SelectMany(child => child.Descendants.Prepend(child));

    /// <summary>What a reference means when it is written on this object; <paramref name="path"/> lacks the "#".</summary>
    public DraftNode Resolve(string path, Place place)
    {
        // A plain path is looked for below this object first, then below each ancestor going
        // outwards, so the nearest match wins. At each of them, a descendant called "Panel" is
        // preferred to the object itself being called so.
        var found = path switch
        {
            "" or "." => this,
            ['/', ..] => Root.Follow(path[1..]),
            ['.', '.' or '/', ..] => Follow(path),
            _ => SelfAndAncestors.Select(node => node.Search(path) ?? (node.Name == path ? node : null))
                .FirstOrDefault(n => n != null),
        };
        return found ?? throw Root.UnknownChild(path, place);
    }

    /// <summary>In the order of <see cref="Node.Search"/>.</summary>
    public DraftNode? Search(string path) =>
        Follow(path) ?? Children.Select(child => child.Search(path)).FirstOrDefault(found => found != null);

    public ContentException UnknownChild(string path, Place place)
    {
        // Candidates are cut to as many steps as the path has, so "Panel/Titel" is compared with
        // "Panel/Title" and not with full paths from the root.
        var depth = path.Split('/', StringSplitOptions.RemoveEmptyEntries).Length;
        var paths = Descendants.Select(node => string.Join('/', node.SelfAndAncestors.Take(depth).Reverse().Select(n => n.Name)));
        return ContentException.Unknown(place, "child", path, paths);
    }

    DraftNode? Follow(string path)
    {
        if (path == "")
            return this;
        var steps = path.Split('/', 2);
        var next = steps[0] switch
        {
            "." => [this],
            ".." => SelfAndAncestors.Skip(1).Take(1),
            var step => Children.Where(child => child.Name == step),
        };
        // Siblings may share a name, so each is tried until one holds the rest of the path. Above
        // the root, ".." yields nothing and the result is null.
        return next.Select(node => node.Follow(steps.Length > 1 ? steps[1] : "")).FirstOrDefault(found => found != null);
    }
}
