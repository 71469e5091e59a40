using Microsoft.Win32;
using Vesk.App.Framework;

namespace Vesk.Desktop;

/// <summary>The app's region where the system says that its user lives.</summary>
public static class SystemRegion
{
    const string WindowsKey = @"HKEY_CURRENT_USER\Control Panel\International\Geo";

    // The language names no place of ours where it is English, say; how addresses, numbers and prices are written still does.
    static readonly string[] Variables = ["LC_ALL", "LANG", "LC_ADDRESS", "LC_TELEPHONE", "LC_MONETARY"];

    public static string Read() => OperatingSystem.IsWindows()
        ? Of(Registry.GetValue(WindowsKey, "Name", "") as string)
        : Of(Environment.GetEnvironmentVariable);

    public static string Of(Func<string, string?> variable) => Of([.. Variables.Select(variable)]);

    /// <param name="places">Countries such as "TW", or locales that end with one, such as "zh_TW.UTF-8". The first of ours counts.</param>
    static string Of(params string?[] places) => places.Select(Find).FirstOrDefault(region => region is not null) ?? VeskRegion.CN;

    static string? Find(string? place) => place?.Split('.', '@')[0].Split('_', '-')[^1] switch
    {
        "CN" => VeskRegion.CN,
        "TW" => VeskRegion.TW,
        "HK" or "MO" => VeskRegion.HK,
        _ => null,
    };
}
