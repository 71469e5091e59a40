/*
 * Shows a gift order as a small HTML page and, on a POST, pays it first. SendAsync finds the order
 * by its token, pays it and lets Show read its items in one transaction, so the page tells the
 * state just reached. Page puts the frame around either the order or the notice that the token
 * leads to none.
 */
using System.Net;
using System.Text;
using Microsoft.AspNetCore.Http;

namespace Vesk.Server;

/// <summary>The page behind a gift order's QR code. Whoever has its address can see the order and pay it, as a test.</summary>
sealed class PaymentPage(Backend backend)
{
    public const string Folder = "pay";

    const string Style = "body{max-width:22em;margin:3em auto;padding:0 1em;font:20px/1.6 sans-serif;color:#1E2452}"
        + "table{width:100%}td+td{text-align:right}"
        + "button{width:100%;padding:.6em;border:0;border-radius:.8em;background:#F3C641;color:inherit;font:inherit}";

    /// <summary>
    /// Each phrase holds the simplified wording first, then the traditional one.
    /// </summary>
    static readonly Phrase Title = new("测试支付", "測試付款");
    static readonly Phrase Notice = new("这是测试：不会扣款，也不会寄出礼物。", "這是測試：不會扣款，也不會寄出禮物。");
    static readonly Phrase Biscuits = new("块饼干", "塊餅乾");
    static readonly Phrase Freight = new("运费", "運費");
    static readonly Phrase Button = new("支付", "付款");
    static readonly Phrase Paid = new("支付成功，可以回到应用了。", "付款成功，可以回到應用程式了。");
    static readonly Phrase Closed = new("饼干或库存不够了，订单已关闭。", "餅乾或庫存不夠了，訂單已關閉。");
    static readonly Phrase Expired = new("这个支付页面已失效，请回到应用重新兑换。", "這個付款頁面已失效，請回到應用程式重新兌換。");

    public async Task SendAsync(HttpContext http, string token)
    {
        var pays = HttpMethods.IsPost(http.Request.Method);
        if (pays && http.Request.Headers.Origin != $"http://{http.Request.Host}")
        {
            throw Refusal.Forbidden("Only the page's own button pays.");
        }

        // The reply is only built in here and sent after the transaction, so no page reports a
        // payment that was not kept. Without an order there is no region to go by, hence both
        // wordings.
        var reply = await backend.Database.TransactAsync(sql => GiftOrder.ByToken(sql, token, backend.Clock.Now) is { } order
            ? Show(sql, pays ? order.Pay(sql, backend.Worlds.Rewards.Shop, backend.Clock.Now) : order)
            : Page(StatusCodes.Status404NotFound, "CN", $"<p>{Expired.Simplified}</p><p>{Expired.Traditional}</p>"));
        // A stored copy could still offer the button after the order was paid.
        http.Response.Headers.CacheControl = "no-store";
        // Only the inline style may load, and no other site can frame the button. default-src does
        // not govern forms, so the button still submits.
        http.Response.Headers.ContentSecurityPolicy = "default-src 'none'; style-src 'unsafe-inline'; frame-ancestors 'none'";
        await reply.SendAsync(http.Response);
    }

    static Reply Show(Sql sql, GiftOrder order)
    {
        var region = order.Region;
        // Titles are encoded, since a "<" in one would be read as markup. HTML lets the end tags
        // of cells and rows be left out.
        var rows = order.Items(sql)
            .Select(item => $"<tr><td>{WebUtility.HtmlEncode(item.Title)}<td>{item.Biscuits} {Biscuits.In(region)}")
            .Append($"<tr><td>{Freight.In(region)}<td>¥{order.Freight}");
        // A form without an action posts to the address it was loaded from, which brings the token
        // along. A status other than these two counts as closed and gets no button.
        var end = order.Status switch
        {
            GiftOrder.Created => $"<form method=post><button>{Button.In(region)}</button></form>",
            GiftOrder.Succeeded => $"<p><b>{Paid.In(region)}</b></p>",
            _ => $"<p><b>{Closed.In(region)}</b></p>",
        };
        return Page(StatusCodes.Status200OK, region, $"<table>{string.Concat(rows)}</table><p>{Notice.In(region)}</p>{end}");
    }

    /// <summary>
    /// The body goes in as it stands, so callers must encode what they put there.
    /// </summary>
    static Reply Page(int status, string region, string body) => new(
        status,
        Encoding.UTF8.GetBytes(
            $"""
             <!doctype html>
             <title>{Title.In(region)}</title>
             <style>{Style}</style>
             <h1>{Title.In(region)}</h1>
             {body}
             """),
        "text/html; charset=utf-8");
}
