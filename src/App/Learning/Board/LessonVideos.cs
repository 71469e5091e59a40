/*
 * Lays out an icon for each guide clip of a song, up to the number of widths in bgWidth, and ticks
 * as many as were watched. InitLessonVideosShow has to run first, since it stores the clips and
 * builds the icons that ShowIcon and PlayAnimation go through. Without clips it leaves the icon
 * array empty, and both then have nothing to show.
 */
using Vesk.App.Guidance;

namespace Vesk.App.Learning;

/// <summary>The strip on a lesson card that shows how many guide clips the song has, and how many were watched.</summary>
public sealed class LessonVideos : Component
{
    const float Frame = 1 / 30f;
    const float IconGap = 50;

    /// <summary>
    /// Strip widths for one, two and three icons; the length of this array also caps how many icons
    /// are made.
    /// </summary>
    static readonly float[] bgWidth = [205.63f, 368.25f, 528.12f];

    public Node myRtf = null!;

    /// <summary>The first icon, copied for the others; its first child is the tick.</summary>
    public Node item = null!;

    public Node mask = null!;
    public Text text = null!;

    IReadOnlyList<Json_LessonGuidesVideo> myGuidesVideo = [];
    Node[] itemsIcon = [];
    /// <summary>
    /// Set when the slide-in starts, so that it plays only once. Whether a clip was watched is
    /// asked of the clips.
    /// </summary>
    bool isWatched;

    static bool KnowsGuideClips => GlobalData.CurrentInstrument switch
    {
        Instrument.Guitar => !GuideManager.IsPending(NavigationProgressDefine.lessonVideoGuitar),
        Instrument.Ukulele => !GuideManager.IsPending(NavigationProgressDefine.lessonVideoUkulele),
        _ => true,
    };

    public void InitLessonVideosShow(IReadOnlyList<Json_LessonGuidesVideo> clips)
    {
        Logger.Log($"初始化魔鬼视频标志！！！{clips.Count}");
        if (clips.Count == 0)
            return;
        myGuidesVideo = clips;
        var count = Math.Min(clips.Count, bgWidth.Length);
        myRtf.Width = text.Node.Width = bgWidth[count - 1];
        itemsIcon = [item, .. Enumerable.Range(1, count - 1).Select(_ => item.Clone())];
        foreach (var (index, icon) in itemsIcon.Index())
            icon.X = item.X + index * (item.Width + IconGap);
        text.Value = StrRes.GetText("401550");
        // While the guide step of the instrument is pending, the mask stays off until
        // PlayAnimation turns it on.
        mask.Active = KnowsGuideClips || isWatched;
        ShowIcon();
    }

    public int CheckReadGuidesVideoNum() => myGuidesVideo.Count(clip => clip.isRead);

    /// <summary>The ticks count the watched clips; they don't say which.</summary>
    public void ShowIcon()
    {
        foreach (var (index, icon) in itemsIcon.Index())
            icon[0].Active = index < CheckReadGuidesVideoNum();
    }

    /// <summary>Slides the strip in, once, if none of its clips was watched.</summary>
    public void PlayAnimation()
    {
        // The first hindrance found is the one logged; null means that the strip may play.
        var hindrance = itemsIcon.Length == 0 ? "无魔鬼视频"
            : isWatched ? "已经播放过魔鬼视频动效"
            : CheckReadGuidesVideoNum() > 0 ? "已经看过魔鬼视频"
            : null;
        Logger.Log($"<color=red>{hindrance ?? "播放魔鬼视频动效"}</color>");
        if (hindrance != null)
            return;
        isWatched = mask.Active = true;
        myRtf.AnchoredPosition = new(-myRtf.Width, 0);
        text.Color = text.Color.WithAlpha(0);
        text.Node.Y = 0;
        // Each further icon adds five frames to the slide. Three icons give a lag of 10, so the
        // strip moves for 23 frames and the icons settle at frame 59, after about two seconds.
        var lag = 5 * (itemsIcon.Length - 1);
        var sequence = Node.Sequence()
            .Insert(0, myRtf.TweenX(0, (lag + 13) * Frame))
            .Insert((lag + 11) * Frame, text.TweenAlpha(1, 2 * Frame))
            .Insert((lag + 26) * Frame, text.Node.TweenY(97, 7 * Frame));
        foreach (var icon in itemsIcon)
        {
            icon.Y = -153;
            sequence
                .Insert((lag + 29) * Frame, icon.TweenY(-8, 13 * Frame))
                .Insert((lag + 42) * Frame, icon.TweenY(-29, 4 * Frame))
                .Insert((lag + 46) * Frame, icon.TweenY(-20, 3 * Frame));
        }
    }
}
