namespace Vesk.App.Api;

/// <summary>Reports one event to both the log server and the analytics.</summary>
public static class Http_LogEvent
{
    public static void LogEventToServer(string logType, string targetId)
    {
        new LogRequest(logType).set("target", targetId).send();
        TallyoSender.Send_Click($"{logType}-{targetId}");
    }
}
