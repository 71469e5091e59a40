using Microsoft.Win32;
using Vesk.App.Framework;

namespace Vesk.Desktop;

/// <summary>The app's region where the system says that its user lives.</summary>
public static class SystemRegion
{
    const string WindowsKey = @"HKEY_CURRENT_USER\Control Panel\International\Geo";

    public static string Read() => Of(OperatingSystem.IsWindows()
        ? Registry.GetValue(WindowsKey, "Name", "") as string
        : Environment.GetEnvironmentVariable("LC_ALL") is { Length: > 0 } all ? all : Environment.GetEnvironmentVariable("LANG"));

    /// <param name="locale">A country such as "TW", or a locale that ends with one, such as "zh_TW.UTF-8".</param>
    public static string Of(string? locale) => locale?.Split('.', '@')[0].Split('_', '-')[^1] switch
    {
        "TW" => VeskRegion.TW,
        "HK" or "MO" => VeskRegion.HK,
        _ => VeskRegion.CN,
    };
}
