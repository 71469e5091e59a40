/*
 * Turns each analytics call into one row of the "analytics" journal, told apart by its leading
 * key, such as "event" or "pageBegin". ReportFile.Append adds the time and turns a failed write
 * into a warning, so callers need not handle a full or locked disk.
 */
namespace Vesk.App.Api;

/// <summary>The analytics service. Its events never leave this machine.</summary>
[Scriptable]
public static class Tallyo
{
    const string Journal = "analytics";

    /// <summary>
    /// The attributes stay in an object of their own, so one that is named "count" can't overwrite
    /// the count of the row.
    /// </summary>
    public static void Event(string eventId, IReadOnlyDictionary<string, string> attributes, int count = 1) =>
        ReportFile.Append(Journal, new() { ["event"] = eventId, ["attributes"] = JsonTree.From(attributes), ["count"] = count });

    public static void PageBegin(string page) => ReportFile.Append(Journal, new JsonTree { ["pageBegin"] = page });

    public static void PageEnd(string page) => ReportFile.Append(Journal, new JsonTree { ["pageEnd"] = page });

    public static void StartLevel(string level) => ReportFile.Append(Journal, new JsonTree { ["startLevel"] = level });

    public static void FinishLevel(string level) => ReportFile.Append(Journal, new JsonTree { ["finishLevel"] = level });

    public static void FailLevel(string level) => ReportFile.Append(Journal, new JsonTree { ["failLevel"] = level });
}
