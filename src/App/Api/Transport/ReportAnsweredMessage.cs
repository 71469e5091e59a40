namespace Vesk.App.Api;

/// <summary>The server has taken or refused a report, perhaps one of an earlier run.</summary>
sealed class ReportAnsweredMessage : Message
{
    readonly ServerCall call;

    public ReportAnsweredMessage(ServerCall call, string userId, bool isAwaited)
    {
        this.call = call;
        UserId = userId;
        IsAwaited = isAwaited;
        Publish();
    }

    public string UserId { get; }

    /// <summary>Whoever has sent it knows already.</summary>
    public bool IsAwaited { get; }

    public bool IsTaken => call.Web.Succeeded;

    public string Reply => call.Web.Text;

    public bool IsTo(string path) => call.IsTo(path);
}
