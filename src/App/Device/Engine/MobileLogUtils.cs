namespace Vesk.App.Device;

/// <summary>The log of what concerns sound and devices.</summary>
[Scriptable]
public static class MobileLogUtils
{
    public static void Log(string text) => AppLog.Info($"[engine] {text}");
}
