using System.Collections;

namespace Vesk.App.Framework;

/// <summary>The two players for clips that ship with the app: the current one, and one that preloads the next.</summary>
public sealed class VideoManager : Component
{
    // From this frame on the picture is certain to be that of the new clip.
    const int SettledFrame = 4;

    public VideoPlayer player1 = null!;
    public VideoPlayer player2 = null!;

    public VideoPlayer currentPlayer => player1;
    public VideoPlayer cachePlayer => player2;

    public void StopVideoPlayer()
    {
        currentPlayer.Stop();
        cachePlayer.Stop();
    }

    /// <param name="clip">The path or address of the clip.</param>
    public void CacheVideo(string? clip)
    {
        if (clip == null)
            return;
        cachePlayer.Url = clip;
        cachePlayer.Play();
    }

    public long GetFrame() => currentPlayer.Frame;

    /// <summary>Follows one playback of the current player.</summary>
    public IEnumerator OneShotVideoDuration(Action? finishCallback, Action? startCallback)
    {
        yield return PlayWhile(() => GetFrame() >= SettledFrame);
        yield return PlayWhile(() => GetFrame() < SettledFrame);
        startCallback?.Invoke();
        while (currentPlayer.IsPlaying)
            yield return null;
        finishCallback?.Invoke();
    }

    protected override void OnCreate() => cachePlayer.Loop = false;

    IEnumerator PlayWhile(Func<bool> condition)
    {
        while (condition())
        {
            if (!currentPlayer.IsPlaying)
                currentPlayer.Play();
            yield return null;
        }
    }
}
