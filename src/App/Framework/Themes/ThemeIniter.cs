namespace Vesk.App.Framework;

/// <summary>Dresses an object and its descendants for one instrument, as the theme document says.</summary>
public class ThemeIniter : Component
{
    public Instrument Instrument = Instrument.Guitar;

    /// <summary>The key in the theme document, and the archive of its pictures; by default "instrument/configs/object".</summary>
    public string? configBundle;

    static Document Theme => Stage.Current.Shared<Document>();

    /// <summary>Reads the document, once in a run.</summary>
    public static void InitThemeConfig(Archive? archive)
    {
        var name = archive?.AssetNames.LastOrDefault(asset => asset.Contains("themeconfigs", StringComparison.OrdinalIgnoreCase));
        if (!Theme.ThemeJN.Exists && name != null)
            Theme.ThemeJN = JsonTree.Parse(archive!.Load<TextAsset>(name)?.Text);
    }

    /// <summary>Applying a key again adds its templates again.</summary>
    public static void Apply(string bundlePath, Node parent)
    {
        var archive = ResLoader.ExistsBundle(bundlePath) ? ResLoader.LoadABWithDependencies(bundlePath) : null;
        new ThemeDresser(archive).Apply(Theme.ThemeJN[bundlePath]["configs"], parent);
        ResLoader.UnloadABLater(bundlePath);
    }

    public void InitByCurrInstrument()
    {
        configBundle ??= $"{Instrument}/configs/{Node.Name}".ToLowerInvariant();
        if (Instrument == GlobalData.CurrentInstrument && configBundle != "")
            Apply(configBundle, Node);
    }

    protected override void OnCreate() => InitByCurrInstrument();

    sealed class Document
    {
        public JsonTree ThemeJN = JsonTree.Missing;
    }
}
