namespace Vesk.App.Framework;

/// <summary>Finds a component by the name of its object.</summary>
public static class TransformHelper
{
    /// <summary>Looks for a name or path among the children first, then in each branch.</summary>
    public static T? FindChild<T>(Node parentTf, string name) where T : Component => parentTf.Search(name)?.Get<T>();
}
