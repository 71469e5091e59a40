namespace Vesk.App.Store;

/// <summary>What the screen of purchases is to show at its next visit. Whoever opens it says so; closing it forgets it.</summary>
sealed class PurchasesVisit
{
    public static PurchasesVisit Current => Stage.Current.Shared<PurchasesVisit>();

    /// <summary>The address is for gifts that wait in the cart of the exchange store.</summary>
    public bool IsExchange { get; set; }

    /// <summary>The pictures of those gifts.</summary>
    public List<string> Gifts { get; set; } = [];

    public bool ShowsAddress { get; set; }

    public bool ShowsRecords { get; set; }

    /// <summary>Opens with the offer to win the price of the current course back.</summary>
    public bool AppliesForOffer { get; set; }

    public void Forget() => IsExchange = ShowsAddress = ShowsRecords = AppliesForOffer = false;
}
