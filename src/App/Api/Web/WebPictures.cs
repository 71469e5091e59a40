using System.Collections;

namespace Vesk.App.Api;

/// <summary>Pictures by address, fetched once in a run however many ask for them.</summary>
public sealed class WebPictures : Component
{
    readonly Dictionary<string, Texture> cache = [];
    readonly Dictionary<string, List<Action<Texture?>>> waiting = [];

    static WebPictures Instance =>
        Stage.Current.Live<WebPictures>() ?? Stage.Current.Root.AddChild("__WebPictures").Add<WebPictures>();

    /// <summary>
    /// Hands over the picture, at once if it is known. A failure gives null and is not remembered; when the server was away, the
    /// picture follows once it is back.
    /// </summary>
    public static void Load(string url, Action<Texture?> onLoaded)
    {
        var pictures = Instance;
        if (pictures.cache.TryGetValue(url, out var known) || url.Length == 0)
            onLoaded(known);
        else if (pictures.waiting.TryGetValue(url, out var askers))
            askers.Add(onLoaded);
        else
            pictures.StartRoutine(pictures.Fetch(url, onLoaded));
    }

    IEnumerator Fetch(string url, Action<Texture?> firstAsker)
    {
        waiting[url] = [firstAsker];
        var web = WebRequest.Get(url);
        yield return web;

        var picture = web.Succeeded ? Texture.Decode(web.Bytes, url) : null;
        if (picture is not null)
            cache[url] = picture;
        waiting.Remove(url, out var askers);
        foreach (var asker in askers!)
            asker(picture);

        if (web.IsNetworkError)
        {
            yield return ServerInterface.Instance.AwaitServer();
            foreach (var asker in askers)
                Load(url, asker);
        }
    }
}
