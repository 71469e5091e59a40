namespace Vesk.App.Framework;

/// <summary>What a video player reports to a script.</summary>
[Scriptable]
public enum MediaPlayerEvent
{
    ReadyToPlay,
    Started,
    FirstFrameReady,
    FinishedPlaying,
    Closing,
    Error,
    StartedBuffering,
    FinishedBuffering,
}
