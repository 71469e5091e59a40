using Microsoft.AspNetCore.Http;

namespace Vesk.Server;

/// <summary>The page behind a gift order's QR code. Whoever has its address can see the order and pay it, as a test.</summary>
sealed class PaymentPage(Backend backend)
{
    public const string Folder = "pay";

    static readonly Phrase Item = new("{0}：{1} 块饼干", "{0}：{1} 塊餅乾");
    static readonly Phrase Freight = new("运费：¥{0}", "運費：¥{0}");

    public async Task SendAsync(HttpContext http, string token)
    {
        var pays = HttpMethods.IsPost(http.Request.Method);
        if (pays && http.Request.Headers.Origin != $"http://{http.Request.Host}")
            throw Refusal.Forbidden("Only the page's own button pays.");

        var reply = await backend.Database.TransactAsync(sql => GiftOrder.ByFreshToken(sql, token, backend.Clock.Now) is { } order
            ? Show(sql, pays ? order.Pay(sql, backend.Worlds.Rewards.Shop, backend.Clock.Now) : order)
            : WebPage.Missing);
        await WebPage.SendAsync(http, reply);
    }

    static Reply Show(Sql sql, GiftOrder order)
    {
        var items = order.Items(sql).Select(item => string.Format(Item.In(order.Region), item.Title, item.Biscuits))
            .Append(string.Format(Freight.In(order.Region), order.Freight));
        return WebPage.Show($"payment-{order.Status}.html", order.Region, ("items", items), ("freight", order.Freight));
    }
}
