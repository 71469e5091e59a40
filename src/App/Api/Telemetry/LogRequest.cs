namespace Vesk.App.Api;

/// <summary>One record for the log server; the caller adds its fields and sends it.</summary>
[Scriptable]
public sealed class LogRequest : HttpRequest
{
    public LogRequest(string logType)
    {
        setUrl(Server.LogServer, "logs/create").setMethod(Method_Post);
        set("logType", logType).set("userId", ServerInterface.getUserId() is { Length: > 0 } userId ? userId : null);
        setOnResponse(reply => Logger.Log("logrequest", $"Log return:{reply}"));
    }

    /// <summary>Sends the first record of a stretch of time. The id that extends it comes only if the server answers.</summary>
    public void BeginDuration(Action<string> onLogId) =>
        set("logId", null)
            .setOnResponse(reply =>
            {
                var logId = reply["payload"]["logId"].Text;
                if (Http_Field.IsNullOrEmpty(logId))
                    return;
                Logger.Log("logrequest", $"logId:{logId}");
                onLogId(logId);
            })
            .send();
}
