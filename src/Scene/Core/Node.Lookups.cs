namespace Vesk.Scene;

// Every look-up includes hidden nodes.
public sealed partial class Node
{
    /// <summary>The node that <see cref="Search"/> finds; it must exist.</summary>
    public Node this[string nameOrPath] =>
        Search(nameOrPath) ?? throw new KeyNotFoundException($"{Path} has nothing named \"{nameOrPath}\".");

    /// <summary>The node at "a/b/c", where a is a child.</summary>
    public Node? Find(ReadOnlySpan<char> path)
    {
        var slash = path.IndexOf('/');
        var name = slash < 0 ? path : path[..slash];
        foreach (var child in children)
        {
            if (name.SequenceEqual(child.Name) && (slash < 0 ? child : child.Find(path[(slash + 1)..])) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>The first node with that name or path anywhere below: among the children first, then in each branch.</summary>
    public Node? Search(string nameOrPath)
    {
        if (Find(nameOrPath) is { } near)
            return near;
        foreach (var child in children)
        {
            if (child.Search(nameOrPath) is { } found)
                return found;
        }
        return null;
    }

    public Node? SearchTag(string tag) => Descendants().FirstOrDefault(node => node.Tag == tag);

    /// <summary>Everything below, parents before their children.</summary>
    public IEnumerable<Node> Descendants() => children.SelectMany(child => child.Descendants().Prepend(child));

    /// <summary>The first component of this node that is a <typeparamref name="T"/>.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in components)
        {
            if (component is T match)
                return match;
        }
        return null;
    }

    public Component? Get(Type type) => components.Find(type.IsInstanceOfType);

    /// <summary>A component that must be on this node.</summary>
    public T Require<T>() where T : class => Get<T>() ?? throw new KeyNotFoundException($"{Path} has no {typeof(T).Name}.");

    /// <summary>A component that must be on the node that <see cref="Search"/> finds.</summary>
    public T Require<T>(string nameOrPath) where T : class => this[nameOrPath].Require<T>();

    /// <summary>On this node or the nearest above it.</summary>
    public T? GetAbove<T>() where T : class => Get<T>() ?? Parent?.GetAbove<T>();

    /// <summary>On this node or the first below it.</summary>
    public T? GetBelow<T>() where T : class
    {
        if (Get<T>() is { } own)
            return own;
        foreach (var child in children)
        {
            if (child.GetBelow<T>() is { } found)
                return found;
        }
        return null;
    }

    /// <summary>On this node and all below it, parents first.</summary>
    public List<T> GetAllBelow<T>() where T : class
    {
        var found = new List<T>();
        Collect(found);
        return found;
    }

    void Collect<T>(List<T> found)
    {
        foreach (var component in components)
        {
            if (component is T match)
                found.Add(match);
        }
        foreach (var child in children)
            child.Collect(found);
    }
}
