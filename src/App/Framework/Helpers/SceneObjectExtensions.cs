namespace Vesk.App.Framework;

/// <summary>Components on demand.</summary>
[Scriptable]
public static class SceneObjectExtensions
{
    /// <summary>The object's component of that type, added when it has none.</summary>
    public static T GetComp<T>(this Node node) where T : Component, new() => node.GetOrAdd<T>();
}
