/*
 * Maps the parts of an address to a file on disk and sends it. SendAsync checks the method and the
 * parts before Locate builds a path from them, and then whether the file exists. A failed check
 * ends as not found, except that a browser asking for an upload gets a page to read.
 */
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.StaticFiles;

namespace Vesk.Server;

/// <summary>Serves what needs no session: the content store, pictures, uploads, and videos at their signed addresses.</summary>
sealed class PlainFiles(Backend backend)
{
    static readonly FileExtensionContentTypeProvider ContentTypes = new();

    public async Task SendAsync(HttpContext http, string[] parts)
    {
        var isRead = HttpMethods.IsGet(http.Request.Method) || HttpMethods.IsHead(http.Request.Method);
        // On Windows a backslash separates folders and a colon follows a drive, so "..\x" or "C:x"
        // would slip past a comparison with ".." alone.
        var staysInside = parts.All(part => part is not ("." or "..") && !part.Contains('\\') && !part.Contains(':'));
        if (!isRead || !staysInside || Locate(parts) is not { } path || !File.Exists(path))
        {
            // Friends follow the link to a film after its player has deleted it.
            if (parts is not ["uploads", _] || !http.Request.Headers.Accept.ToString().Contains("text/html"))
                throw Refusal.NotFound("address");
            await WebPage.SendAsync(http, WebPage.Missing);
            return;
        }

        // The client may keep a copy but must ask the server before using it again.
        if (parts[0] == "content")
            http.Response.Headers.CacheControl = "no-cache";

        // An upload's type does not come from the ending of its name. Null makes Results.File send
        // application/octet-stream.
        var type = parts[0] == "uploads" ? UploadStore.Recognise(path)?.ContentType : ContentTypeOf(path);
        await Results.File(path, type, enableRangeProcessing: true).ExecuteAsync(http);
    }

    static string? ContentTypeOf(string path) => ContentTypes.TryGetContentType(path, out var type) ? type : null;

    /// <summary>
    /// Returns a path that need not exist, or null for an unknown form. The part after "content" is
    /// ignored. Under "media" only .png names match, so media/videos/a.mp4 yields null and a video
    /// needs the signed form.
    /// </summary>
    string? Locate(string[] parts) => parts switch
    {
        ["content", _, "android", .. var rest] => Path.Combine([backend.Options.ContentFolder, "android", .. rest]),
        ["media", .. var rest] when rest is [.., var name] && name.EndsWith(".png") =>
            backend.Media.PathOf(string.Join('/', rest)),
        ["uploads", var key] => backend.Uploads.PathOf(key),
        ["video", var end, var signature, var name] => SignedVideos.IsValid(backend, end, signature, name)
            ? backend.Media.PathOf($"videos/{name}")
            : throw Refusal.Forbidden("This address of the video is wrong or has expired."),
        _ => null,
    };
}
