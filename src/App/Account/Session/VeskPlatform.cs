namespace Vesk.App.Account;

/// <summary>Names the ways to sign in, and remembers across runs which one was used last.</summary>
[Scriptable]
public static class VeskPlatform
{
    public const string phone = "phone";
    public const string qq = "qq";
    public const string wechat = "wechat";
    public const string apple = "apple";
    public const string google = "google";
    public const string facebook = "facebook";
    public const string huawei = "huawei";
    public const string oppo = "oppo";
    public const string visitor = "visitor";
    public const string key_loginType = "loginType";

    const string LastWayKey = "lastLoginType";

    public static string getLoginType() => StoredSettings.GetString(key_loginType, "");

    public static void writeLoginType(string loginType) => StoredSettings.SetString(key_loginType, loginType);

    /// <summary>The way that leads back to the account that was in use last, also after its sign-out.</summary>
    public static string LastWay
    {
        get => StoredSettings.GetString(LastWayKey);
        set => StoredSettings.SetString(LastWayKey, value);
    }

    public static string KeyOf(PlatformType platform) => platform.ToString().ToLowerInvariant();

    public static bool match(string tdStr, PlatformType platform) => tdStr == KeyOf(platform);

    public static bool match(string tdStr1, string tdStr2) => tdStr1.Equals(tdStr2, StringComparison.OrdinalIgnoreCase);

    /// <summary>Whether one text contains the other in any letter case; the empty text is similar to all.</summary>
    public static bool similiar(string str1, string str2) =>
        str1.Contains(str2, StringComparison.OrdinalIgnoreCase) || str2.Contains(str1, StringComparison.OrdinalIgnoreCase);
}
