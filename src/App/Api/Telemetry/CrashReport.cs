namespace Vesk.App.Api;

/// <summary>Keeps notes about failures for the developers, without any secret that they may contain.</summary>
[Scriptable]
public static class CrashReport
{
    public static void Post(string message) =>
        ReportFile.Append("failures", new JsonTree { ["message"] = Redaction.Apply(message) });
}
