using System.Net;
using System.Text;
using System.Text.RegularExpressions;

namespace Vesk.Server;

/// <summary>
/// Fills one of the templates in this folder: {{name}} takes a value, {{one|two}} is a text for the mainland and the same for
/// Taiwan and Hong Kong, {{name.html}} another template.
/// </summary>
static partial class WebPage
{
    public const string Policy =
        "default-src 'none'; style-src 'unsafe-inline'; img-src 'self'; media-src 'self'; frame-ancestors 'none'";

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
            [_, { Value: var value }, _] => WebUtility.HtmlEncode($"{values.First(each => each.Name == value).Value}"),
            _ => "",
        });
    }

    [GeneratedRegex(@"\{\{([^{}|]+)(?:\|([^{}]+))?\}\}")]
    private static partial Regex Gap();

    static string Read(string name)
    {
        using var stream = typeof(WebPage).Assembly.GetManifestResourceStream(name)!;
        return new StreamReader(stream).ReadToEnd();
    }
}
