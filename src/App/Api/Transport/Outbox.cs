using System.Collections;
using Vesk.Protocol;

namespace Vesk.App.Api;

/// <summary>
/// The reports of what learners have done. Each lies on the disk until the server has it, and goes out in their order with the
/// session of the learner who did it, whoever is signed in by then.
/// </summary>
sealed class Outbox : VeskMono
{
    const string Item = "reports";

    /// <summary>How long another request lets the reports go first.</summary>
    const float OthersPatience = 3;

    /// <summary>A report at which the server failed is tried again after this time; the others go on.</summary>
    const float FaultPause = 60;

    readonly List<Report> reports = [.. JsonTree.Parse(ProtectedStorage.Reports.Get(Item)).Select(Report.Read)];

    Routine? round;

    public static Outbox Instance => Stage.Current.Live<Outbox>() ?? Stage.Current.Root.AddChild(nameof(Outbox)).Add<Outbox>();

    bool IsSending => round is { IsDone: false };

    /// <param name="onReply">Called once the server has taken or refused the report, if that happens in this run.</param>
    /// <param name="onDelay">Called when the server could not be reached at once.</param>
    public void Send(ServerCall call, Action onReply, Action? onDelay)
    {
        call.NoteTime();
        reports.Add(new Report(call, ServerInterface.getUserId()) { OnReply = onReply, OnDelay = onDelay });
        Save();
        Begin();
    }

    /// <summary>Whether the server still has to answer such a report of the signed-in learner.</summary>
    public bool Holds(string path) =>
        reports.Exists(report => report.UserId == ServerInterface.getUserId() && report.Call.IsTo(path));

    /// <summary>The account is deleted, so nobody wants its reports any more.</summary>
    public void Drop(string userId)
    {
        reports.RemoveAll(report => report.UserId == userId);
        Save();
    }

    /// <summary>Whoever asks the server for something is to find there what has been done before.</summary>
    public IEnumerator GoFirst()
    {
        Begin();
        for (var end = Clock.RealTime + OthersPatience; IsSending && Clock.RealTime < end;)
            yield return null;
    }

    void Begin()
    {
        if (!IsSending && reports.Exists(MaySend))
            round = StartRoutine(SendAll());
    }

    IEnumerator SendAll()
    {
        while (reports.Find(MaySend) is { } report)
        {
            yield return report.Call.Try();
            if (report.Call.Web.IsNetworkError)
            {
                report.TellOfDelay();
                After(ServerInterface.RepeatRequestInterval, Begin);
                yield break;
            }
            Conclude(report);
        }
    }

    void Conclude(Report report)
    {
        var web = report.Call.Web;
        if (web.Status >= 500)
        {
            report.IsPaused = true;
            After(FaultPause, () =>
            {
                report.IsPaused = false;
                Begin();
            });
            report.TellOfDelay();
            return;
        }

        if (ServerInterface.CodeOf(web.Text) is ErrorCodes.SessionEnded or ErrorCodes.NoSession)
        {
            report.NeedsSession = true;
        }
        else
        {
            if (!web.Succeeded)
                AppLog.Warn($"The server refuses a report for good: {Redaction.Apply(web.Text)}");
            reports.Remove(report);
            Save();
        }
        if (!report.Call.IsOutdated)
            report.OnReply?.Invoke();
    }

    /// <summary>One whose session has ended waits until its learner has signed in again.</summary>
    bool MaySend(Report report)
    {
        if (report.NeedsSession && UserManager.Instance?.me is { id.Length: > 0 } me && me.id == report.UserId)
            report.NeedsSession = !report.Call.TakeSession(me);
        return !report.NeedsSession && !report.IsPaused;
    }

    void Save() => ProtectedStorage.Reports.Set(Item, JsonTree.NewArray(reports.Select(report => report.Write())).ToString());

    sealed class Report(ServerCall call, string userId)
    {
        public ServerCall Call => call;
        public string UserId => userId;
        public Action? OnReply { get; init; }
        public Action? OnDelay { get; set; }
        public bool IsPaused { get; set; }
        public bool NeedsSession { get; set; }

        public static Report Read(JsonTree kept) => new(new ServerCall(kept["call"]), kept["userId"].Text);

        public JsonTree Write() => new() { ["userId"] = userId, ["call"] = call.Keep() };

        public void TellOfDelay()
        {
            OnDelay?.Invoke();
            OnDelay = null;
        }
    }
}
