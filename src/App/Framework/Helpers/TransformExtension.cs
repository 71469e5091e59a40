namespace Vesk.App.Framework;

/// <summary>Showing, hiding and multiplying the children of an object.</summary>
[Scriptable]
public static class TransformExtension
{
    /// <summary>Shows the children of that name, hides the others, and returns the first one shown.</summary>
    public static Node? ActiveOnly(this Node? parent, string childName)
    {
        ShowWhere(parent, (child, _) => child.Name == childName);
        return parent?.Children.FirstOrDefault(child => child.Name == childName);
    }

    public static void ActiveOnly(this Node? parent, int childIdx) => ShowWhere(parent, (_, index) => index == childIdx);

    public static void HideAllChildren(this Node? parent) => ShowWhere(parent, (_, _) => false);

    /// <summary>
    /// Leaves exactly <paramref name="count"/> children shown. With none, the first stays, hidden, to be copied later.
    /// </summary>
    public static Node[] CopyChild(this Node parent, Node template, int count)
    {
        if (count < 0)
            return [];
        while (parent.Children.Count < count)
            template.Clone(parent).LocalPosition = Vector2.Zero;
        parent.DestroyChildren(from: Math.Max(count, 1));
        ShowWhere(parent, (_, _) => count > 0);
        return [.. parent.Children.Take(count)];
    }

    public static Node[] CopyFirstChild(this Node parent, int count) =>
        parent.Children.Count == 0 ? [] : parent.CopyChild(parent.Children[0], count);

    static void ShowWhere(Node? parent, Func<Node, int, bool> shown)
    {
        foreach (var (index, child) in (parent?.Children.ToList() ?? []).Index())
            child.Active = shown(child, index);
    }
}
