namespace Vesk.App.Store;

static class PackageTerms
{
    /// <summary>Says on the counter of a tab, beside the price, what the chosen package brings at once and for good.</summary>
    public static void ShowTerms(this Node tab, Json_giftBagProduct product) =>
        tab.Require<Text>("Terms").Value = StrRes.Format("995546", product.totalRewardAmountForDisplay);
}
