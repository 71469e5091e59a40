namespace Vesk.App.Store;

/// <summary>What the log server and the analytics hear of a stay in the store.</summary>
sealed class GiftBagStay
{
    const string Log = "PackagePurchasePanelDuration";

    string logId = Http_Field.nullStr;

    public static void ReportAction(string action) => new LogRequest(Log).set("action", action).send();

    /// <param name="fromPage">From where the learner came, if anyone has said so.</param>
    public void Begin(string? fromPage)
    {
        var stay = new LogRequest(Log);
        stay.set("context", fromPage);
        stay.BeginDuration(id => logId = id);
        ReportClick(fromPage);
    }

    public void End(string? fromPage)
    {
        if (string.IsNullOrEmpty(fromPage))
            return;
        new LogRequest(Log).set("context", fromPage).set("logId", logId).send();
        ReportClick(fromPage);
    }

    void ReportClick(string? fromPage) => TallyoSender.Send_Click($"{Log}-{fromPage}-{logId}");
}
