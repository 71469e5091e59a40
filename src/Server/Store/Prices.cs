namespace Vesk.Server;

/// <summary>Turns prices in yuan into the currencies of the three regions, at fixed rates.</summary>
static class Prices
{
    static readonly Currency[] Currencies = [new("CN", "cny", 1), new("TW", "twd", 4.5f), new("HK", "hkd", 1.1f)];

    /// <summary>The amount in the currency of the request's region.</summary>
    public static float Local(this Call call, int yuan) =>
        (Array.Find(Currencies, each => each.Region == call.Request.Region) ?? Currencies[0]).Of(yuan);

    public static IEnumerable<object> Describe(int price, int originPrice) =>
        Currencies.Select(each => new { currency = each.Name, price = each.Of(price), originPrice = each.Of(originPrice) });

    sealed record Currency(string Region, string Name, float PerYuan)
    {
        public float Of(int yuan) => MathF.Round(yuan * PerYuan);
    }
}
