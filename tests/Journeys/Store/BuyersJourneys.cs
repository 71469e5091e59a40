/*
 * Buys a product or redeems a code by a direct request, then opens the purchase screens and
 * compares what they say is owned and what they still offer. StoreJourney supplies Ask and
 * Catalogue; the screens themselves are driven by script lines.
 */
using Vesk.App.Api;
using Vesk.App.Store;

namespace Vesk.Journeys;

/// <summary>What learners own, and what they are offered, after different purchases.</summary>
public sealed class BuyersJourneys : StoreJourney
{
    const string Code = "STUDY30";

    /// <summary>
    /// An empty instrument keeps the guitar, and an empty tab means that none is tapped. With the
    /// code, both offers fall by 30: 368 becomes 338 and 198 becomes 168.
    /// </summary>
    [Theory]
    [InlineData("", "", "还没有买过吉他课程", "Gift", "368", "198 元")]
    [InlineData("course-primary", "", "初级课程", "Gift", "228", "初级课程")]
    [InlineData("course-all", "", "初级加中级课程", "SellInstrument", "399 元", "初级加中级课程")]
    [InlineData("course-primary+musicality", "", "初级课程＋乐感课程", "Gift", "228", "初级课程＋乐感课程")]
    [InlineData("course-primary+musicality", "乐感", "乐感课程", "", "6 元", "乐感课程")]
    [InlineData("kama-d1c", "", "38 寸民谣吉他", "GiftAndInstrument", "1147", "38 寸民谣吉他")]
    [InlineData("course-primary+kama-d1c", "", "初级课程＋38 寸民谣吉他", "GiftAndInstrument", "1177", "初级课程＋38 寸民谣吉他")]
    [InlineData("course-primary+kama-d1c", "尤克里里", "还没有买过尤克里里课程", "Gift", "368", "198 元")]
    [InlineData(Code, "", "还没有买过吉他课程", "Gift", "338", "168 元")]
    public void Every_screen_knows_what_is_owned_and_offers_the_rest_at_one_price(
        string bought, string instrument, string owned, string tab, string price, string olderGiftBag)
    {
        // The code is redeemed, not bought, so it takes another request than the products; an
        // empty value buys nothing.
        if (bought == Code)
            Ask("GET", "coupon/validate", ("code", Code), ("directRedeem", "true"));
        else if (bought != "")
            Ask("POST", "product/buyOne", ("productId", Named(bought).productId));
        if (instrument != "")
            Do("open ProfilePanel", "run 3", $"tap \"{instrument}\"", "run 5");

        Do("open NewPurchaseAfterPanel", "run 1", "tap ToggleGiftBag", $"wait \"{owned}\"", "run 1");
        App.Act(() => GiftBagPanel.Open());
        Do("run 2");
        if (tab != "")
            Do($"tap GiftAndRecharge/{tab}");
        Do($"wait \"{price}\"", "open OldGiftBagPanel", $"wait \"{olderGiftBag}\"");
    }

    /// <summary>
    /// Finds a product by its exact key; a key missing from the catalogue gives null, and the
    /// caller fails on reading productId.
    /// </summary>
    Json_giftBagProduct Named(string key) =>
        Catalogue().package.products.Find(product => product.skuProductItemsIdentifier == key)!;
}
