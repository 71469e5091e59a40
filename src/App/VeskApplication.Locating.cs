using System.Collections;
using Vesk.App.Guidance;
using Vesk.App.Learning;
using Vesk.App.Store;

namespace Vesk.App;

// Where a notification leads. The script "PushLocate" decides, and calls back here.
public sealed partial class VeskApplication
{
    /// <summary>Nothing leads anywhere before a learner has signed in and reached the first screen.</summary>
    bool MayLocate => ServerInterface.getUserId() != ""
        && (!canvasManager.isFirstTimeEnteringTopPanel || canvasManager.CheckTopPanel(VeskPanel.MusicalityMapPanel));

    /// <summary>Follows the notification that opened the app, once: the learner comes home again later.</summary>
    public void CheckWhetherLocateTo()
    {
        var type = AndroidAgent.GetPushMessage();
        if (MayLocate)
            AndroidAgent.SetPushMessage("");
        LocateTo(type, true);
        AppLog.Info($"packll notification type = {type}");
    }

    public void LocateTo(string? locationType, bool ignoreCheckPanel = false)
    {
        AppLog.Info(locationType);
        if (MayLocate && !string.IsNullOrEmpty(locationType))
            LuaUtils.CallGlobal("PushLocate.PushLocateTo", LuaUtils.Require("PushLocate"), locationType, ignoreCheckPanel);
    }

    public void LocateToTopPanel() => canvasManager.SwitchPanel(VeskPanel.TopPanel);

    public void LocateToPlayMapPanel() => playgroundManager.LoadMap(MapName.PlayMap);

    public IEnumerator LocateToGiftBagPanel()
    {
        if (!canvasManager.CheckTopPanel(VeskPanel.GiftBagPanel))
            LocateToTopPanel();
        yield return null;
        if (canvasManager.CheckTopPanel(VeskPanel.GiftBagPanel))
            yield break;
        GiftBagPanel.Open();
    }

    public IEnumerator LocateToPlayCoursePanel(int order) => LocateToCourse(order, OpenAlbum);

    /// <param name="targetMusicInfo">Such as "music&amp;courseOrder=3&amp;lessonIdx=2&amp;lessonName=Intro".</param>
    public IEnumerator LocateToPlayMapMusic(string targetMusicInfo)
    {
        if (ParseMusicInfo(targetMusicInfo) is not { } song)
            yield break;
        AppLog.Info(song);
        yield return LocateToCourse(song["courseOrder"].AsInt, () =>
        {
            canvasManager.setParam(song);
            OpenAlbum();
        });
    }

    public static JsonTree? ParseMusicInfo(string targetMusicInfo) =>
        targetMusicInfo.Split('&', '=') is [_, _, var course, _, var lesson, _, var name, ..]
        && int.TryParse(course, out var courseOrder) && int.TryParse(lesson, out var lessonIdx)
            ? new JsonTree { ["courseOrder"] = courseOrder, ["lessonIdx"] = lessonIdx, ["lessonName"] = name }
            : null;

    void OpenAlbum() => canvasManager.PushPanel(VeskPanel.PlayCoursePanel);

    IEnumerator LocateToCourse(int order, Action then)
    {
        // Seconds after which the wait ends: after a map that failed to load, the course must not open on the learner's own
        // visit.
        const float patience = 20;

        bool IsThere() => canvasManager.CheckTopPanel(VeskPanel.SongBookMapPanel);

        if (!IsThere())
        {
            LocateToPlayMapPanel();
            for (var end = Clock.Time + patience; !IsThere() && Clock.Time < end;)
                yield return null;
            if (!IsThere() || userManager.me is null || GuideManager.IsPending(NavigationProgressDefine.playmap1))
                yield break;
        }
        playgroundManager.LoadCourse(order, then);
    }
}
