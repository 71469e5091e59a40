/*
 * Turns short names into lower-case archive paths and passes them to ResLoader, which does the
 * loading. Panel calls go through PanelPath, which chooses the archive anew on each call, so the
 * answer follows the GlobalData of that moment.
 */
namespace Vesk.App.Framework;

/// <summary>Loads from the base archives by short paths, and panels in the current instrument's variant.</summary>
[Scriptable]
public static class VeskResLoader
{
    public static string GetBaseResPath(string path) =>
        (path.StartsWith('/') ? $"base{path}" : $"base/{path}").ToLowerInvariant();

    public static object? LoadOneObject_Base(string path) => ResLoader.LoadSync(GetBaseResPath(path));

    public static Node LoadAndInstantiate_Base(string path, Node? parent) =>
        ResLoader.LoadAndInstantiate(GetBaseResPath(path), parent);

    public static bool HasPanel(string panelName) => ResLoader.ExistsBundle(PanelPath(panelName));

    public static Node LoadAndInstantiatePanel(string panelName, Node? parent) =>
        ResLoader.LoadAndInstantiate(PanelPath(panelName), parent);

    /// <summary>
    /// The path goes on as given, with no "base/" put before it, so callers pass the whole archive
    /// name.
    /// </summary>
    public static void UnloadBundle(string path) => ResLoader.UnloadABLater(path);

    static string PanelPath(string panelName)
    {
        var variant = IOTools.Combine($"{GlobalData.CurrentInstrument}/prefabs/panels/", panelName).ToLowerInvariant();
        // The instrument's own panel is used only in these two modes and only when its archive
        // exists.
        return (GlobalData.IsMusicality || GlobalData.IsKeyboard) && ResLoader.ExistsBundle(variant)
            ? variant
            : GetBaseResPath(IOTools.Combine("prefabs/ui/panels", panelName));
    }
}
