/*
 * Filters log lines by tag before they reach AppLog. Log, Warn and Error all end in Write, which
 * looks the tag up in a table that OnCreate builds from two lists, and formats the line only when
 * the tag is on. The instance is found on the stage or made on first use.
 */
using System.Globalization;

namespace Vesk.App.Framework;

/// <summary>The local log. Every line has a tag, and the table on the built-in template decides which tags are written.</summary>
public sealed class Logger : Component
{
    const string DefaultTag = "default";

    /// <summary>
    /// Paired with enables by position; entries beyond the shorter list are dropped. OnCreate reads
    /// both once, so later changes have no effect.
    /// </summary>
    public List<string> tags = [];
    public List<bool> enables = [];

    readonly Dictionary<string, bool> tag2Enable = [];

    public static Logger GetInstance() => Stage.Current.Live<Logger>() ?? Create();

    /// <summary>
    /// A tag that isn't in the table counts as off. Case matters here, although the written line
    /// shows the tag in capitals.
    /// </summary>
    public static bool IsEnabled(string tag) => GetInstance().tag2Enable.GetValueOrDefault(tag);

    [Scriptable]
    public static void Log(object? info) => Log(DefaultTag, info);

    [Scriptable]
    public static void Warn(object? info) => Warn(DefaultTag, info);

    [Scriptable]
    public static void Error(object? info) => Error(DefaultTag, info);

    [Scriptable]
    public static void Log(string tag, object? info) => Write(AppLog.Info, "LOG", tag, info);

    [Scriptable]
    public static void Warn(string tag, object? info) => Write(AppLog.Warn, "WARN", tag, info);

    [Scriptable]
    public static void Error(string tag, object? info) => Write(AppLog.Error, "ERROR", tag, info);

    public static string formatLogString(string logType, string tag, object? info) => string.Create(
        CultureInfo.InvariantCulture,
        $"{Stage.Current.Clock.Now:yyyy/MM/dd HH:mm:ss} {logType} [{tag.ToUpperInvariant()}]{info}");

    protected override void OnCreate()
    {
        foreach (var (tag, enabled) in tags.Zip(enables))
        {
            // The first entry for a tag wins. The report goes straight to AppLog, so no tag can
            // silence it.
            if (!tag2Enable.TryAdd(tag, enabled))
                AppLog.Error($"[U] Ignore Duplicate Tag:{tag}");
        }
    }

    static Logger Create()
    {
        var root = Stage.Current.Root;
        // Without the template a bare logger is added, whose empty lists leave every tag off.
        return Resources.Load<Template>("Logger")?.Instantiate(root).Get<Logger>() ?? root.AddChild("Logger").Add<Logger>();
    }

    static void Write(Action<string> output, string level, string tag, object? info)
    {
        // The root is tested first because IsEnabled may add a logger to it.
        if (!Stage.Current.Root.IsDestroyed && IsEnabled(tag))
            output(formatLogString(level, tag, info));
    }
}
