namespace Vesk.Scene;

/// <summary>A tree of objects with their components, ready to be instantiated any number of times.</summary>
public sealed class Template(string name, NodeData[] nodes, AssetLibrary library)
{
    TemplatePlan? plan;

    public string Name => name;

    /// <summary>
    /// Makes the objects, as last child of the parent. The creation hooks run inside this call, after <paramref name="setUp"/>;
    /// without a parent they wait until the root is given one.
    /// </summary>
    public Node Instantiate(Node? parent, Action<Node>? setUp = null)
    {
        var root = (plan ??= new TemplatePlan(name, nodes, library)).Build();
        setUp?.Invoke(root);
        if (parent is not null)
            root.SetParent(parent);
        return root;
    }

    public override string ToString() => name;
}
