using static Vesk.App.Framework.MediaPlayerEvent;

namespace Vesk.App.Framework;

/// <summary>Gathers all that the video player on its object does into one event.</summary>
sealed class MediaPlayerEvents : Component
{
    VideoPlayer player = null!;
    bool isOpen;
    bool hasStarted;
    bool hasPicture;

    public Signal<MediaPlayerEvent> Happened { get; } = new();

    public static MediaPlayerEvents Of(VideoPlayer player) =>
        player.Node.Get<MediaPlayerEvents>() ?? player.Node.Add<MediaPlayerEvents>(events => events.Watch(player));

    protected override void LateUpdate()
    {
        if (isOpen && !player.IsPrepared)
        {
            isOpen = false;
            Raise(Closing);
        }
        RaiseOnce(ref hasStarted, player.IsPlaying, Started);
        RaiseOnce(ref hasPicture, player.Frame >= 0, FirstFrameReady);
    }

    void Watch(VideoPlayer watched)
    {
        player = watched;
        player.Prepared.Add(() =>
        {
            isOpen = true;
            hasStarted = false;
            hasPicture = false;
            Raise(ReadyToPlay);
        });
        player.Finished.Add(() => Raise(FinishedPlaying));
        player.Failed.Add(_ => Raise(Error));
        player.Buffering.Add(waits => Raise(waits ? StartedBuffering : FinishedBuffering));
    }

    void RaiseOnce(ref bool raised, bool isDue, MediaPlayerEvent kind)
    {
        if (raised || !isDue || !isOpen)
            return;
        raised = true;
        Raise(kind);
    }

    void Raise(MediaPlayerEvent kind) => Happened.Raise(this, kind);
}
