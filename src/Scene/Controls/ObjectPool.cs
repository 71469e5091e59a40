namespace Vesk.Scene;

/// <summary>Keeps hidden objects by their name, so that what comes and goes all the time is made only once.</summary>
public sealed class ObjectPool
{
    readonly Dictionary<string, Stack<Node>> spares = [];
    readonly HashSet<Node> resting = [];

    /// <summary>A spare copy of the original, or a new one, shown as the parent's last child.</summary>
    public Node Take(Node original, Node parent) => Show(Spare(original.Name) ?? original.Clone(parent), parent);

    /// <summary>A spare object of that name, or one that <paramref name="make"/> puts under the parent.</summary>
    public Node Take(string name, Node parent, Func<Node, Node> make)
    {
        var node = Spare(name) ?? make(parent);
        node.Name = name;
        return Show(node, parent);
    }

    /// <summary>A spare object of that name, shown as the parent's last child; null when there is none.</summary>
    public Node? TakeSpare(string name, Node parent) => Spare(name) is { } node ? Show(node, parent) : null;

    /// <summary>Hides the object and keeps it under its name; a second return does nothing.</summary>
    public void Return(Node node)
    {
        if (node.IsDestroyed || !resting.Add(node))
            return;
        node.Active = false;
        if (!spares.TryGetValue(node.Name, out var stack))
            spares[node.Name] = stack = [];
        stack.Push(node);
    }

    /// <summary>Destroys all spare objects.</summary>
    public void Clear()
    {
        foreach (var node in resting.ToArray())
            node.Destroy();
        resting.Clear();
        spares.Clear();
    }

    Node? Spare(string name)
    {
        while (spares.GetValueOrDefault(name) is { Count: > 0 } stack)
        {
            var node = stack.Pop();
            resting.Remove(node);
            if (!node.IsDestroyed)
                return node;
        }
        return null;
    }

    static Node Show(Node node, Node parent)
    {
        node.SetParent(parent);
        node.Active = true;
        return node;
    }
}
