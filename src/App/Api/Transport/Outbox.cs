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

    /// <summary>Seconds for which another request lets the reports go first.</summary>
    const float OthersPatience = 3;

    /// <summary>Seconds after which a report at which the server failed is tried again; the others go on.</summary>
    const float FaultPause = 60;

    /// <summary>Seconds between two tries while reports can't be written, or those of earlier runs can't be read.</summary>
    const float KeepingPause = 10;

    const string DiskFullText = "998193";
    const string DiskLockedText = "998194";
    const string KeptAfterAllText = "998195";
    const string DataLockedText = "500104";

    readonly List<Report> reports = [];

    Routine? round;
    Routine? keeping;
    bool hasEarlierOnes;
    bool isToldUnkept;

    public static Outbox Instance => Stage.Current.Live<Outbox>() ?? Stage.Current.Root.AddChild(nameof(Outbox)).Add<Outbox>();

    /// <summary>Says why something that learners have done isn't kept yet; null while all of it is.</summary>
    public string? UnkeptText =>
        reports.TrueForAll(report => report.IsKept) ? null : Disk.IsFull ? DiskFullText : DiskLockedText;

    bool IsSending => round is { IsDone: false };

    /// <param name="onReply">Called once the server has taken or refused the report, if that happens in this run.</param>
    /// <param name="onDelay">Called when the server could not be reached at once.</param>
    public void Send(ServerCall call, Action onReply, Action? onDelay)
    {
        call.NoteTime();
        reports.Add(new Report(call, ServerInterface.getUserId()) { OnReply = onReply, OnDelay = onDelay });
        Keep();
        Begin();
    }

    /// <summary>Whether the server still has to answer such a report of the signed-in learner.</summary>
    public bool Holds(string path) =>
        reports.Exists(report => report.UserId == ServerInterface.getUserId() && report.Call.IsTo(path));

    /// <summary>The account is deleted, so nobody wants its reports any more.</summary>
    public void Drop(string userId)
    {
        reports.RemoveAll(report => report.UserId == userId);
        Keep();
    }

    /// <summary>Whoever asks the server for something is to find there what has been done before.</summary>
    public IEnumerator GoFirst()
    {
        Begin();
        for (var end = Clock.RealTime + OthersPatience; IsSending && Clock.RealTime < end;)
            yield return null;
    }

    protected override void OnCreate() => Keep();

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
                TellOfDelay(report);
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
            TellOfDelay(report);
            return;
        }

        // Nobody's report can't wait for anybody.
        report.NeedsSession =
            report.UserId != "" && ServerInterface.CodeOf(web.Text) is ErrorCodes.SessionEnded or ErrorCodes.NoSession;
        if (!report.NeedsSession)
        {
            if (!web.Succeeded)
                AppLog.Warn($"The server refuses a report for good: {Redaction.Apply(web.Text)}");
            reports.Remove(report);
            Keep();
        }
        var isAwaited = report.OnReply is not null && !report.Call.IsOutdated;
        if (isAwaited)
            report.OnReply!();
        if (!report.NeedsSession)
            _ = new ReportAnsweredMessage(report.Call, report.UserId, isAwaited);
    }

    /// <summary>One whose session has ended waits until its learner has signed in again.</summary>
    bool MaySend(Report report)
    {
        if (report.NeedsSession && UserManager.Instance?.me is { id.Length: > 0 } me && me.id == report.UserId)
            report.NeedsSession = !report.Call.TakeSession(me);
        return !report.NeedsSession && !report.IsPaused;
    }

    void Keep()
    {
        if (!TryKeep() && keeping is not { IsDone: false })
            keeping = StartRoutine(KeepLater());
    }

    IEnumerator KeepLater()
    {
        yield return Wait.Seconds(KeepingPause);
        while (!TryKeep())
        {
            if (!hasEarlierOnes && !isToldUnkept)
                Tell(DataLockedText);
            yield return Wait.Seconds(KeepingPause);
        }
        if (isToldUnkept)
            Toast.Show(StrRes.GetText(KeptAfterAllText));
        isToldUnkept = false;
        Begin();
    }

    void Tell(string textId)
    {
        isToldUnkept = true;
        MessageBox.Tell(textId);
    }

    /// <summary>What earlier runs have kept is never replaced before it has been read.</summary>
    bool TryKeep()
    {
        var disk = ProtectedStorage.Reports;
        if (!hasEarlierOnes)
        {
            if (disk.IsOutOfReach)
                return false;
            reports.InsertRange(0, JsonTree.Parse(disk.Get(Item)).Select(Report.Read));
            hasEarlierOnes = true;
            if (UnkeptText is null)
                return true;
        }
        if (!disk.Set(Item, JsonTree.NewArray(reports.Select(report => report.Write())).ToString()))
            return false;
        reports.ForEach(report => report.IsKept = true);
        return true;
    }

    void TellOfDelay(Report report)
    {
        if (report.IsLate)
            return;
        report.IsLate = true;
        report.OnDelay?.Invoke();
        if (!report.IsKept)
            Tell(UnkeptText!);
    }

    sealed class Report(ServerCall call, string userId)
    {
        public ServerCall Call => call;
        public string UserId => userId;
        public Action? OnReply { get; init; }
        public Action? OnDelay { get; init; }

        /// <summary>It lies on the disk, so a later run can send it.</summary>
        public bool IsKept { get; set; }

        public bool IsLate { get; set; }
        public bool IsPaused { get; set; }
        public bool NeedsSession { get; set; }

        public static Report Read(JsonTree kept) => new(new ServerCall(kept["call"]), kept["userId"].Text) { IsKept = true };

        public JsonTree Write() => new() { ["userId"] = userId, ["call"] = call.Keep() };
    }
}
