using static Vesk.App.Framework.PlatformType;

namespace Vesk.App.Framework;

/// <summary>Channel, region and server key of the run, and what follows from them.</summary>
public static class AppConst
{
    public const string Key_Region = "__userRegion";
    public const string FileSchema = "file:///";

    /// <summary>A screen that is squarer than this takes the tablet layout.</summary>
    public const float PadAspect = 1.7f;

    static readonly string[] PlatformsOfMainland = ["wechat", "qq"];
    static readonly string[] PlatformsAbroad = ["facebook", "google"];

    static State Run => Stage.Current.Shared<State>();

    public static string Version => typeof(AppConst).Assembly.GetName().Version!.ToString(3);

    public static string? channelType { get => Run.Channel; set => Run.Channel = value; }

    public static bool IsUXuePaiOrBBK => channelType is "vesk_youxuepai" or "vesk_bbk";
    public static bool IsMeizu => channelType == "vesk_meizu";
    public static bool IsGoogle => channelType == "vesk_google";
    public static bool IsHuaWei => channelType == "vesk_huawei";

    /// <summary>The region that the learner chose, else that of the device.</summary>
    public static string Region
    {
        get => Run.Region ??= StoredSettings.GetString(Key_Region, PlatformCommunication.GetRegion());
        set
        {
            StoredSettings.SetString(Key_Region, value);
            Run.Region = value;
            Stage.Current.Shared<Fonts>().Traditional = !IsRegion_CN;
        }
    }

    public static string[] AvailableRegions => [VeskRegion.CN, VeskRegion.TW];
    public static bool IsRegion_CN => Region == VeskRegion.CN;
    public static bool IsRegion_TW => Region == VeskRegion.TW;
    public static bool IsRegion_HK => Region == VeskRegion.HK;

    /// <summary>The regions that write traditional characters.</summary>
    public static bool IsTraditional => IsRegion_TW || IsRegion_HK;

    public static string[] LoginPlatforms => [.. BindPlatforms, "visitor"];
    public static string[] BindPlatforms => IsTraditional ? PlatformsAbroad : PlatformsOfMainland;

    /// <summary>Those that only the other regions offer.</summary>
    public static string[] ForeignPlatforms => IsTraditional ? PlatformsOfMainland : PlatformsAbroad;

    public static PlatformType[] SharePlatforms =>
        !IsRegion_CN ? SharePlatformsNew
        : channelType == "vesk_02_toutiaosousuo" ? [QQ, QZone]
        : [WeChat, WeChatMoments, QQ, QZone];

    public static PlatformType[] SharePlatformsNew =>
        IsRegion_CN ? [WeChat, WeChatMoments] : [Instagram, Line, FacebookMessenger, Facebook];

    /// <summary>The server's RSA key in XML form; requests are encrypted once it is known.</summary>
    public static string? PublicKey { get => Run.PublicKey; set => Run.PublicKey = value; }

    public static bool PublicKeyExists => !string.IsNullOrEmpty(PublicKey);

    public static bool isPad => Screen.Current.Ratio < PadAspect;

    sealed class State
    {
        public string? Channel;
        public string? Region;
        public string? PublicKey;
    }
}
