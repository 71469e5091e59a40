using Vesk.App.Learning;
using Vesk.App.Worlds;

namespace Vesk.App.Framework;

// Switches to a panel that is remembered or follows from the current map or course, and the forms that take a panel's name.
public sealed partial class CanvasManager
{
    /// <summary>Where the profile page returns to.</summary>
    [Scriptable]
    public VeskPanel profileSwitchToTarget;

    /// <summary>Where the pages of wishes and favourites return to.</summary>
    [Scriptable]
    public VeskPanel wishOrCollectionLastPanel;

    public void SwitchToLastSwitchedPanel() => SwitchPanel(lastSwitchPanel);

    [Scriptable]
    public void ProfileSwitchToTargetPanel() => SwitchPanel(profileSwitchToTarget);

    [Scriptable]
    public void SwitchToWishOrCollectionLastPanel() => SwitchPanel(wishOrCollectionLastPanel);

    /// <summary>The panel that shows a map; null for a map of no known world.</summary>
    public static VeskPanel? PanelOfMap(string mapName) =>
        MapName.IsStudyMap(mapName) ? VeskPanel.StudyMapPanel
        : MapName.IsPracticeMap(mapName) ? VeskPanel.PracticeMapPanel
        : mapName.Contains("PlayMap") ? VeskPanel.SongBookMapPanel
        : null;

    [Scriptable]
    public void SwitchToMapPanel()
    {
        var mapName = app.playgroundManager.GetMapData()?.mapName ?? "";
        if (PanelOfMap(mapName) is { } panel)
        {
            SongBookMapPanel.topToSongbookPanel = panel == VeskPanel.SongBookMapPanel && !CheckTopPanel(panel);
            SwitchPanel(panel);
        }
        else
        {
            AppLog.Error($"No Panel Maps Map:{mapName}");
        }
    }

    [Scriptable]
    public void SwitchToCoursePanel()
    {
        var panel = app.playgroundManager.GetCourseData()?.type switch
        {
            CourseType.Performance or CourseType.Theory => VeskPanel.StudyCoursePanel,
            CourseType.PracticeIsland => VeskPanel.PracticeCoursePanel,
            CourseType.PlayIsland or CourseType.Seminar => VeskPanel.PlayCoursePanel,
            _ => VeskPanel.NullPanel,
        };
        if (panel == VeskPanel.NullPanel)
            AppLog.Error("CourseType Error!");
        else
            SwitchPanel(panel);
    }

    public void PushSharePanelByAuto(Action backBtnOnClick) => PushSharing(VeskPanel.SharePanel, backBtnOnClick);

    public void PushClockInSharePanelPanelByAuto(Action backBtnOnClick) =>
        PushSharing(VeskPanel.ClockInSharePanel, backBtnOnClick);

    [Scriptable]
    public void PushPanel(string panelName) => PushPanel(toEnum(panelName));

    [Scriptable]
    public void SwitchPanel(string panelName) => SwitchPanel(toEnum(panelName));

    [Scriptable]
    public void PopPanel(string panelName) => PopPanel(toEnum(panelName));

    [Scriptable]
    public bool CheckTopPanel(string panelName) => CheckTopPanel(toEnum(panelName));

    [Scriptable]
    public void setProfileSwitchToTarget(string panelName) => profileSwitchToTarget = toEnum(panelName);

    [Scriptable]
    public bool hasMask() => HasMask();

    [Scriptable]
    public Panel? returnTopPanel() => ReturnTopPanel();

    // These open by themselves and stay out of the route history.
    void PushSharing(VeskPanel tag, Action backBtnOnClick)
    {
        if (Push(tag, () => VeskResLoader.LoadAndInstantiate_Base($"prefabs/ui/panels/{tag}", mainViews), record: false)
            is ISharingPanel panel)
        {
            panel.AddlisterbackBtn(backBtnOnClick);
        }
    }
}
