using System.Net;
using System.Text;
using System.Text.RegularExpressions;
using Microsoft.AspNetCore.Http;

namespace Vesk.Server;

/// <summary>
/// Fills one of the templates in this folder: {{name}} takes a value or the items of a list, {{one|two}} is a text for the
/// mainland and the same for Taiwan and Hong Kong, {{name.html}} another template.
/// </summary>
static partial class WebPage
{
    const string Policy =
        "default-src 'none'; style-src 'unsafe-inline'; img-src 'self'; media-src 'self'; frame-ancestors 'none'";

    public static Reply Missing => Show("missing.html", "CN") with { Status = StatusCodes.Status404NotFound };

    public static Reply Show(string template, string region, params (string Name, object Value)[] values)
    {
        var body = Fill(template);
        var page = $"""
            <!doctype html>
            <html lang="{(region == "CN" ? "zh-Hans" : "zh-Hant")}">
            <meta name="viewport" content="width=device-width">
            <style>{Read("page.css")}</style>
            {body}
            """;
        return new Reply(200, Encoding.UTF8.GetBytes(page), "text/html; charset=utf-8");

        string Fill(string name) => Gap().Replace(Read(name), gap => gap.Groups switch
        {
            [_, var simplified, { Success: true } traditional] => new Phrase(simplified.Value, traditional.Value).In(region),
            [_, { Value: var part }, _] when part.EndsWith(".html") => Fill(part),
            [_, { Value: var value }, _] => Encode(values.First(each => each.Name == value).Value),
            _ => "",
        });
    }

    /// <summary>What a page shows may change at any time, and its address may be a secret.</summary>
    public static async Task SendAsync(HttpContext http, Reply page)
    {
        http.Response.Headers.CacheControl = "no-store";
        http.Response.Headers.ContentSecurityPolicy = Policy;
        await page.SendAsync(http.Response);
    }

    static string Encode(object value) => value is IEnumerable<string> items
        ? string.Concat(items.Select(item => $"<li>{WebUtility.HtmlEncode(item)}</li>"))
        : WebUtility.HtmlEncode($"{value}");

    [GeneratedRegex(@"\{\{([^{}|]+)(?:\|([^{}]+))?\}\}")]
    private static partial Regex Gap();

    static string Read(string name)
    {
        using var stream = typeof(WebPage).Assembly.GetManifestResourceStream(name)!;
        return new StreamReader(stream).ReadToEnd();
    }
}
