namespace Vesk.App.Framework;

/// <summary>Hears how a share ended.</summary>
public delegate void ShareHandler(int reqId, ResponseState state, PlatformType platform);

/// <summary>
/// Sharing on a desktop: a window stands in for the service. What is posted goes to the clipboard if it is a page, and else
/// into the data folder's "shared", in a folder for each platform.
/// </summary>
public sealed class ShareSdk : Component
{
    const string PageCopiedText = "994014";
    const string FileCopiedText = "990964";
    const string NotSharedText = "990965";

    /// <summary>There is one slot; the panel that filled it last gets the results.</summary>
    public ShareHandler? shareHandler;

    int lastRequest;

    /// <summary>The names of the files in it end with the id of whoever has shared them.</summary>
    public static string Folder => Path.Combine(UConfig.DataFolder, "shared");

    public static string FolderOf(PlatformType platform) => FolderIn(UConfig.DataFolder, platform);

    static string FolderIn(string place, PlatformType platform) => Path.Combine(place, "shared", platform.ToString());

    public void Share(PlatformType platform, ShareContent content)
    {
        if (content.PageUrl != "")
            ShareWebPage(platform, content.PageUrl, content.Title, content.Text, content.Picture);
        else
            ShareFile(platform, content.Picture, content.Title, content.Text);
    }

    public void ShareWebPage(PlatformType platform, string pageUrl, string title, string text, string imageUrl)
    {
        var window = ShareWindow.Open(platform, title, text, state =>
        {
            if (state == ResponseState.Success)
            {
                AndroidAgent.CopyToClipboard(string.Join('\n', new[] { title, text, pageUrl }.Where(line => line != "")));
                AndroidAgent.ShowToast(StrRes.GetText(PageCopiedText));
            }
            Report(state, platform);
        });
        WebPictures.Load(imageUrl, window.ShowPicture);
    }

    public void ShareFile(PlatformType platform, string path, string title = "", string text = "")
    {
        var window = ShareWindow.Open(platform, title, text, state =>
        {
            if (state == ResponseState.Success)
                Copy(path, platform);
            else
                Report(state, platform);
        });
        Stage.Background(
            () => Texture.Decode(File.ReadAllBytes(path)), job => window.ShowPicture(job.Error == null ? job.Result : null));
    }

    void Copy(string path, PlatformType platform)
    {
        var name = $"{Clock.Now:yyyyMMdd-HHmmss-fff}-{ServerInterface.getUserId()}{Path.GetExtension(path)}";
        var copy = Path.Combine(FolderOf(platform), name);
        Stage.Background(
            () =>
            {
                AtomicFile.Write(copy, File.ReadAllBytes(path));
                return copy;
            },
            job =>
            {
                AppLog.Info(job.Error?.Message ?? $"Shared as {copy}");
                if (job.Error == null)
                {
                    AndroidAgent.ShowToast(
                        StrRes.Format(FileCopiedText, FolderIn("…", platform)),
                        () => AndroidAgent.OpenFolder(FolderOf(platform)));
                }
                else
                {
                    AndroidAgent.ShowToast(StrRes.GetText(NotSharedText));
                }
                Report(job.Error == null ? ResponseState.Success : ResponseState.Fail, platform);
            });
    }

    void Report(ResponseState state, PlatformType platform) => shareHandler?.Invoke(++lastRequest, state, platform);
}
