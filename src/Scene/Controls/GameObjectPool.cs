namespace Vesk.Scene;

/// <summary>Keeps hidden objects by their name, so that what comes and goes all the time is made only once.</summary>
public sealed class GameObjectPool
{
    readonly Dictionary<string, Stack<Node>> spares = [];
    readonly HashSet<Node> resting = [];

    /// <summary>A spare object of that name, shown as the parent's last child; null when there is none.</summary>
    public Node? GetFromPool(string keyName, Node parent)
    {
        if (Spare(keyName) is not { } node)
            return null;
        node.SetParent(parent);
        node.Active = true;
        return node;
    }

    /// <summary>Hides the object and keeps it under its name; a second return does nothing.</summary>
    public void ReturnToPool(Node node)
    {
        if (node.IsDestroyed || !resting.Add(node))
            return;
        node.Active = false;
        if (!spares.TryGetValue(node.Name, out var stack))
            spares[node.Name] = stack = [];
        stack.Push(node);
    }

    /// <summary>Destroys all spare objects.</summary>
    public void ClearPool()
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
}
