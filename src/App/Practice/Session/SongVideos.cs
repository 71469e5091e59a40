/*
 * Decides which teaching video can be seen and plays it over the paused song. While the song
 * plays, each frame looks for a clip at the current second, and practice mode offers it. Playing a
 * video locks the panel, asks the server for the URL, shows the video and unlocks once it is
 * closed or the request has failed.
 */
using System.Collections;
using Vesk.App.Guidance;

namespace Vesk.App.Practice;

/// <summary>
/// The song's teaching video behind its button, and those that are offered while a stretch of the song is practised.
/// </summary>
public sealed class SongVideos : SongPart
{
    public List<Json_LessonGuidesVideo> guidesVideo = [];
    public string currVideoId = "";

    VideoInstruction Offer => Node.Require<VideoInstruction>("_videoInstructionButton");

    /// <summary>Whether a video belongs to that second; it becomes the current one.</summary>
    public bool CheckCurrPlayTime(float time)
    {
        if (guidesVideo.Count == 0 || GuideManager.IsPending(NavigationProgressDefine.practicemode1))
            return false;
        // Both ends of a clip count as inside it, and where clips overlap the first in the list
        // wins. Without a match currVideoId keeps its last value, so it means something only after
        // a result of true.
        foreach (var clip in guidesVideo)
        {
            if (time < clip.startAt || time > clip.endAt)
                continue;
            currVideoId = clip.video;
            return true;
        }
        return false;
    }

    bool IsFromShow => Song.practice is { } song && GlobalData.IsSongOfShow(song.id);

    public void OnTeachVideoClick()
    {
        if (IsFromShow)
            app.canvasManager.SwitchPanel(VeskPanel.VeskShowVideoPlayerPanel);
        else
            PlayTeachingVideo(Song.practice?.video ?? "");
    }

    /// <summary>The song stays paused after the video.</summary>
    public void PlayTeachingVideo(string staticFileId)
    {
        // Pausing and locking come before the request, so that the learner can't restart the song
        // while the URL is on its way. Each lock needs its UnlockAfterVideo, which both the
        // failure handler and WaitForVideo call.
        Song.playToggle.SetValue(false);
        SetToggleOnClick(false);
        new Http_videoWithProtectedURL { staticFileId = staticFileId }
            .Send(reply => ShowVideo(reply.protectedUrl), UnlockAfterVideo);
    }

    /// <summary>Locks or frees the play toggle; while it is locked, the whole panel takes no taps.</summary>
    public void SetToggleOnClick(bool canClick)
    {
        Song.playToggle.canvasGroup.Interactable = canClick;
        Node["raycastMask"].Active = !canClick;
    }

    public void SetPeluAU_SetAudioSession() => AppLog.Info("设置播放视频开始");

    public void StopPeluAU_SetAudioSession() => AppLog.Info("设置播放视频结束");

    public override void OnModeSwitched(bool isPerformance)
    {
        // A song of the show gets the button even without a video of its own, because its tap
        // opens the show's player panel instead.
        var hasVideo = IsFromShow || !string.IsNullOrEmpty(Song.practice?.video);
        Node["teach_video_perform"].Active = hasVideo && isPerformance;
        Node["teach_video_practice"].Active = hasVideo && !isPerformance;
        if (isPerformance)
            Offer.TimeHide();
    }

    protected override void OnCreate() => guidesVideo = Song.practice?.guidesVideo ?? [];

    protected override void Update()
    {
        if (Song.state != E_States.Playing)
            return;
        // An offer is withdrawn in either mode once its stretch is over, but only practice mode
        // puts one up.
        if (!CheckCurrPlayTime(Song.playTime))
            Offer.Hide();
        else if (Song.ModelType == ModelType.Practice)
            Offer.Show(currVideoId);
    }

    void ShowVideo(string url)
    {
        // The reply may arrive after the panel has gone, when there is nothing left to play the
        // video for.
        if (IsDestroyed)
            return;
        SetPeluAU_SetAudioSession();
        app.PlayVideo(url);
        Logger.Log("video", $"videoUrl:{url}");
        RestartRoutine(WaitForVideo());
    }

    IEnumerator WaitForVideo()
    {
        yield return Wait.While(() => FullScreenVideo.Current != null);
        StopPeluAU_SetAudioSession();
        UnlockAfterVideo();
    }

    void UnlockAfterVideo()
    {
        if (!IsDestroyed)
            SetToggleOnClick(true);
    }
}
