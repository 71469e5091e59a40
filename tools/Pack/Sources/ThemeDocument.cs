namespace Vesk.Pack;

/// <summary>The theme document, merged of the fragments that screens keep beside their templates.</summary>
static class ThemeDocument
{
    public const string AssetName = "themeconfigs";

    const string Ending = ".theme.json";

    public static bool IsFragment(string file) => file.EndsWith(Ending, StringComparison.Ordinal);

    public static byte[] Build(string content) =>
        JsonFiles.Merge(Directory.EnumerateFiles(content, "*" + Ending, SearchOption.AllDirectories));
}
