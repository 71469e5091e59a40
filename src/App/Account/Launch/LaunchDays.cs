using System.Globalization;

namespace Vesk.App.Account;

/// <summary>Counts the launches that lie at least 24 hours apart.</summary>
public static class LaunchDays
{
    public const string CountKey = "EnterAppDays";

    const string LastKey = "LastEnterApp";
    const string Pattern = "yyyy-MM-dd HH:mm";

    /// <summary>The app has been launched here before.</summary>
    public static bool HasCounted => StoredSettings.HasKey(LastKey);

    public static void Count(DateTime now)
    {
        var known = DateTime.TryParseExact(
            StoredSettings.GetString(LastKey, ""), Pattern, CultureInfo.InvariantCulture, DateTimeStyles.None, out var last);
        if (known && (now - last).Days < 1)
            return;

        StoredSettings.SetInt(CountKey, known ? StoredSettings.GetInt(CountKey, 0) + 1 : 1);
        StoredSettings.SetString(LastKey, now.ToString(Pattern, CultureInfo.InvariantCulture));
    }
}
