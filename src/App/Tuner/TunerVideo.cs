namespace Vesk.App.Tuner;

/// <summary>Fetches and plays the videos that show how to tune.</summary>
static class TunerVideo
{
    const string NoVideoText = "994031";
    const string SplashKey = "PlayVideoLoading";

    /// <param name="onAddress">Gets the empty text when there is no video; not called once the asker is gone.</param>
    public static void Request(Component asker, string mode, Action<string> onAddress) =>
        new Http_videoWithProtectedURL { tunerVideoMode = mode }.SendQuietly(address =>
        {
            if (!asker.IsDestroyed)
                onAddress(address);
        });

    public static void Play(string address)
    {
        if (address == "")
        {
            AndroidAgent.ShowToast(StrRes.GetText(NoVideoText));
            return;
        }

        var app = VeskApplication.instance;
        app.PlayVideo(address);
        app.canvasManager.SetLoadingSplash(true, SplashKey);
        app.Stage.Post(() => app.canvasManager.SetLoadingSplash(false, SplashKey));
    }
}
