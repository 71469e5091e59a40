namespace Vesk.App.Api;

/// <summary>Records the way a user took into the store, so that a later click can be traced back to it.</summary>
public static class LogSender
{
    /// <summary>The entry last recorded, as target and mode joined by a hyphen.</summary>
    public static string entryGiftMode => Stage.Current.Shared<Entry>().Value;

    public static void Send_Pakage(string target, string mode)
    {
        Logger.Log("logserver", $"{target}/{mode}/entry/{GlobalData.CurrentInstrument}");
        Stage.Current.Shared<Entry>().Value = $"{target}-{mode}";
        new LogRequest("EnterPackage").set("target", target).set("mode", mode).send();
    }

    public static void Send_PurchaseLeads(string target)
    {
        Logger.Log("logserver", $"{target}/{entryGiftMode}/click/{GlobalData.CurrentInstrument}");
        new LogRequest("ClickPurchaseLeads").set("target", target).set("mode", entryGiftMode).send();
    }

    /// <summary>Tells the log server and the analytics that a new learner has reached a step.</summary>
    public static void Send_Navigation(string step)
    {
        Logger.Log($"-------埋点名称：{step}");
        new LogRequest("NavigationProgress").set("target", step).send();
        TallyoSender.Send_Guide(step);
    }

    sealed class Entry
    {
        public string Value { get; set; } = "";
    }
}
