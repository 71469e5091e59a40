namespace Vesk.App.Framework;

/// <summary>The region codes.</summary>
public static class VeskRegion
{
    public const string CN = "CN";
    public const string TW = "TW";
    public const string HK = "HK";
}
