namespace Vesk.App.Framework;

/// <summary>A component that reaches the application root, and the descendants whose names begin with "_".</summary>
public abstract class VeskElement : VeskMono
{
    Dictionary<string, Node>? children;

    public VeskApplication app => VeskApplication.instance;

    protected bool HoldsMask => Node.Get<MaskHold>() is { IsDestroyed: false };

    /// <summary>The names are collected at the first call; objects added or renamed later are not found.</summary>
    [Scriptable]
    public Node? GetChild(string name)
    {
        children ??= Node.Descendants().Prepend(Node)
            .Where(node => node.Name.StartsWith('_'))
            .DistinctBy(node => node.Name)
            .ToDictionary(node => node.Name);
        return children.GetValueOrDefault(name);
    }

    /// <summary>Keeps all taps from the app until this is called with false or the object is destroyed.</summary>
    protected void HoldMask(bool holds)
    {
        if (holds)
            Node.GetOrAdd<MaskHold>();
        else
            Node.Get<MaskHold>()?.Remove();
    }
}
