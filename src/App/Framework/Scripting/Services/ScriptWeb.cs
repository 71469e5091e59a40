namespace Vesk.App.Framework;

/// <summary>Transfers for scripts, beside the requests to the app's own servers. A coroutine can wait for one.</summary>
[Scriptable("Web")]
static class ScriptWeb
{
    public static WebRequest Get(string url) => WebRequest.Get(Checked(url));

    public static WebRequest Post(string url, Dictionary<string, string> form) =>
        WebRequest.Send(Checked(url), new FormUrlEncodedContent(form), []);

    // Files are reached through DataFiles alone.
    static string Checked(string url) =>
        Uri.TryCreate(url, UriKind.Absolute, out var address) && address.Scheme is "http" or "https"
            ? url
            : throw new ArgumentException($"\"{url}\" is no web address.");
}
