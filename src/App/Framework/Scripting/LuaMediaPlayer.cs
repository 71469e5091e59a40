/*
 * Wraps a VideoPlayer for scripts: InitMediaPlayer stores the callback, hooks the player's events
 * and prepares the video, and the other methods then drive playback. The mediaPlayer field must be
 * assigned before these calls, as they use it without a null check.
 */
namespace Vesk.App.Framework;

/// <summary>A video inside a script panel.</summary>
[Scriptable]
public sealed class LuaMediaPlayer : Component
{
    public VideoPlayer mediaPlayer = null!;

    Action<MediaPlayerEvent>? videoEvent;

    /// <summary>Opens a file or an address without starting it.</summary>
    public void InitMediaPlayer(string videoURL, Action<MediaPlayerEvent>? videoEvent)
    {
        this.videoEvent = videoEvent;
        var events = MediaPlayerEvents.Of(mediaPlayer).Happened;
        // Removing first keeps a single subscription when a second video is opened; otherwise the
        // script would get each event twice.
        events.Remove(Forward);
        events.Add(Forward);
        mediaPlayer.PlayOnPrepared = false;
        mediaPlayer.Url = videoURL;
        mediaPlayer.Prepare();
    }

    public void Play() => mediaPlayer.Play();

    public void Pause() => mediaPlayer.Pause();

    public void Rewind() => Seek(0);

    /// <param name="seekTime">A share of the duration, from 0 to 1.</param>
    public void Seek(float seekTime) => mediaPlayer.Time = seekTime * mediaPlayer.Duration;

    public float GetDurationMs() => (float)(mediaPlayer.Duration * 1000);

    public float GetCurrentTimeMs() => (float)(mediaPlayer.Time * 1000);

    public void CloseVideo() => mediaPlayer.Close();

    void Forward(MediaPlayerEvent kind)
    {
        if (videoEvent == null)
            return;
        AppLog.Info(kind);
        videoEvent(kind);
    }
}
