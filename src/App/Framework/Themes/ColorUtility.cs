namespace Vesk.App.Framework;

/// <summary>Colours in HTML notation.</summary>
[Scriptable]
public static class ColorUtility
{
    /// <summary>Magenta, which nobody overlooks, when the text is no colour.</summary>
    public static Color ParseHtmlString(string? text) => TryParseHtmlString(text, out var color) ? color : new Color(1, 0, 1);

    public static bool TryParseHtmlString(string? text, out Color color) => Color.TryParse(text, out color);

    public static string ToHtmlStringRGB(Color color) => ToHtmlStringRGBA(color)[..6];

    public static string ToHtmlStringRGBA(Color color) => color.ToString()[1..];
}
