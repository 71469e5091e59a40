namespace Vesk.App.Framework;

/// <summary>Instantiates widgets and other templates below "Prefabs/UI", as they were drawn.</summary>
[Scriptable]
public static class LoadHelper
{
    public static Template? GetPrefab(string relativePath) =>
        VeskResLoader.LoadOneObject_Base($"Prefabs/UI/{relativePath}") as Template;

    public static Node GetGameObjectInstance(string relativePath, Node parent) =>
        (GetPrefab(relativePath) ?? throw new FileNotFoundException($"The content has no template Prefabs/UI/{relativePath}."))
        .Instantiate(parent);

    [NotScriptable]
    public static T LoadGameObjectAndGetScript<T>(string relativePath, Node parent) where T : class =>
        GetGameObjectInstance(relativePath, parent).Require<T>();
}
