using System.Globalization;

namespace Vesk.App.Api;

/// <summary>A currency; the member's name is how price lists spell it.</summary>
public enum ProductCoinType
{
    cny,
    twd,
    hkd,
    none,
}

/// <summary>Picks from a price list what holds in the user's region.</summary>
static class RegionalPrice
{
    public static ProductCoinType Currency => AppConst.Region switch
    {
        VeskRegion.CN => ProductCoinType.cny,
        VeskRegion.TW => ProductCoinType.twd,
        VeskRegion.HK => ProductCoinType.hkd,
        _ => ProductCoinType.none,
    };

    /// <summary>The chosen amount in the region's currency; empty when the list has none.</summary>
    public static string Text(List<Json_Prices> prices, Func<Json_Prices, float> amount) =>
        Currency != ProductCoinType.none && prices.Find(entry => entry.currency == Currency.ToString()) is { } match
            ? amount(match).ToString(CultureInfo.InvariantCulture)
            : "";
}
