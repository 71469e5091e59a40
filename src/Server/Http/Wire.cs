using System.Globalization;

namespace Vesk.Server;

/// <summary>The texts in which replies carry numbers, flags and times.</summary>
static class Wire
{
    public static string Text(this bool flag) => flag ? "true" : "false";

    public static string Text(this int number) => number.ToString(CultureInfo.InvariantCulture);

    public static string Text(this float number) => number.ToString(CultureInfo.InvariantCulture);

    public static string Text(this DateTimeOffset time) =>
        time.UtcDateTime.ToString("yyyy-MM-dd'T'HH:mm:ss.fff'Z'", CultureInfo.InvariantCulture);
}
