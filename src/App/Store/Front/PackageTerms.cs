namespace Vesk.App.Store;

static class PackageTerms
{
    /// <summary>Says on the counter of a tab, beside the price, what the chosen package brings at once and for good.</summary>
    public static void ShowTerms(this Node tab, Json_giftBagProduct product) =>
        tab.Require<Text>("Terms").Value = StrRes.Format("995546", product.totalRewardAmountForDisplay);

    /// <summary>What the cash-back challenge of the package's course asks for, where there is no board for it.</summary>
    public static string ChallengeOf(this Json_scholarshipPromotion offers, Json_giftBagProduct product) =>
        offers.TermsOf(product.giftCourseType) is { } terms
            ? StrRes.Format("995584", terms.finishWithinDays, terms.totalPracticeHours, terms.shareDays)
            : "";
}
