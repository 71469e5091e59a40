using System.Collections;

namespace Vesk.App;

// Full-screen video and permissions.
public sealed partial class VeskApplication
{
    const float VideoGuardTime = 1;
    const float VideoCallbackDelay = 0.2f;

    /// <summary>A video was started less than a second ago, and a double tap must not start another.</summary>
    public bool hasPlay;

    /// <param name="action">Called shortly after the start, not at the end; it replaces one that is still to come.</param>
    public void PlayVideo(string url, Action? action = null)
    {
        var mayStart = ClaimVideo();
        if (action != null)
            RestartRoutine(PlayVideoCallBack(action));
        if (mayStart)
            FullScreenVideo.Open(url);
    }

    public void DelayResetVideo() => hasPlay = false;

    public void GetPermission(int permissinIndex, Action<string>? action) =>
        PlatformCommunication.GetInstance().CheckPermission(Node.Name, action, permissinIndex);

    /// <summary>False while the guard of an earlier start is up.</summary>
    internal bool ClaimVideo()
    {
        if (hasPlay)
        {
            AppLog.Info("视频处于保护阶段");
            return false;
        }
        hasPlay = true;
        After(VideoGuardTime, DelayResetVideo);
        TallyoSender.Send_OpenPanel("VideoPanel");
        return true;
    }

    static IEnumerator PlayVideoCallBack(Action callback)
    {
        yield return Wait.Seconds(VideoCallbackDelay);
        callback();
    }
}
