namespace Vesk.App.Framework;

/// <summary>The places to which a picture or a recording can be shared.</summary>
[Scriptable]
public enum PlatformType
{
    QZone = 6,
    Facebook = 10,
    Instagram = 15,
    WeChat = 22,
    WeChatMoments = 23,
    QQ = 24,
    Line = 42,
    FacebookMessenger = 46,
}

[Scriptable]
public static class PlatformTypes
{
    /// <summary>The name in words, so that a long one can be broken.</summary>
    public static string Caption(this PlatformType platform) => platform switch
    {
        PlatformType.WeChatMoments => "WeChat Moments",
        PlatformType.FacebookMessenger => "Facebook Messenger",
        _ => $"{platform}",
    };
}
