namespace Vesk.App.Net;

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

    sealed class Entry
    {
        public string Value { get; set; } = "";
    }
}
