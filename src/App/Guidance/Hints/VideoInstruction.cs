using Vesk.App.Practice;

namespace Vesk.App.Guidance;

/// <summary>
/// The button that pops up while the learner practises a stretch of the song for which there is a teaching video.
/// </summary>
public sealed class VideoInstruction : VeskElement
{
    public Node myRect = null!;
    public Node iconRTF = null!;

    Sequence? motion;
    string videoId = "";

    /// <summary>The button is away or leaving, so the next call pops it in.</summary>
    bool isOne = true;

    /// <summary>Called in every frame of the stretch.</summary>
    public void Show(string videoId)
    {
        this.videoId = videoId;
        if (!isOne)
            return;
        isOne = false;
        Node.Active = true;
        myRect.Scale = Vector2.Zero;
        iconRTF.Scale = Vector2.Zero;
        iconRTF.AnchoredPosition = new(0, -34.13f);
        NewMotion()
            .Insert(0, myRect.TweenScale(1, 0.15))
            .Insert(0.35, iconRTF.TweenScale(1, 0.15))
            .Insert(0.5, iconRTF.TweenY(-48.5f, 0.15))
            .Insert(0.5, iconRTF.TweenScale(0.8f, 0.15, Axes.Y))
            .Insert(0.65, iconRTF.TweenScale(1, 0.1, Axes.Y));
    }

    /// <summary>Called in every other frame.</summary>
    public void Hide()
    {
        if (!isOne)
            Collapse();
    }

    public void TimeHide()
    {
        motion?.Kill();
        isOne = true;
        Node.Active = false;
    }

    public void VideoClick()
    {
        var videos = Node.GetAbove<SongVideos>()!;
        videos.PlayTeachingVideo(videoId);
        foreach (var clip in videos.guidesVideo.Where(clip => clip.video == videoId))
            clip.isRead = true;
        new Http_ReadGuide { staticFileId = videoId, userId = ServerInterface.getUserId() }.Send();
        var key = GlobalData.IsGuitar ? NavigationProgressDefine.lessonVideoGuitar
            : GlobalData.IsUkulele ? NavigationProgressDefine.lessonVideoUkulele
            : "";
        if (GuideManager.IsPending(key))
            GuideManager.MarkDone(key);
    }

    void Collapse()
    {
        isOne = true;
        NewMotion().Insert(0, iconRTF.TweenScale(0, 0.1)).Insert(0, myRect.TweenScale(0, 0.15)).OnComplete(TimeHide);
    }

    Sequence NewMotion()
    {
        motion?.Kill();
        return motion = Node.Sequence();
    }
}
