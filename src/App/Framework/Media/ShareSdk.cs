namespace Vesk.App.Framework;

/// <summary>Sharing on a desktop: the file is put into the data folder's "shared", in a folder for each platform.</summary>
public sealed class ShareSdk : Component
{
    /// <summary>Told in a later frame how a share ended.</summary>
    public Action<PlatformType, bool>? shareHandler;

    public static string FolderOf(PlatformType platform) => Path.Combine(UConfig.DataFolder, "shared", platform.ToString());

    /// <summary>A page is shared through the clipboard, from where it can be pasted into any chat.</summary>
    public void ShareWebPage(PlatformType platform, string pageUrl, string title, string text, string imageUrl)
    {
        AndroidAgent.CopyToClipboard(string.Join('\n', new[] { title, text, pageUrl }.Where(line => line != "")));
        AndroidAgent.ShowToast(StrRes.GetText("994014"));
        AppLog.Info($"Shared {pageUrl} with the picture {imageUrl} for {platform}");
        Stage.Post(() => shareHandler?.Invoke(platform, true));
    }

    public void ShareFile(PlatformType platform, string path)
    {
        var copy = Path.Combine(FolderOf(platform), $"{Clock.Now:yyyyMMdd-HHmmss-fff}{Path.GetExtension(path)}");
        Stage.Background(
            () =>
            {
                AtomicFile.Write(copy, File.ReadAllBytes(path));
                return copy;
            },
            job =>
            {
                AppLog.Info(job.Error?.Message ?? $"Shared as {copy}");
                shareHandler?.Invoke(platform, job.Error == null);
            });
    }
}
