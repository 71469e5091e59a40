using Vesk.App.Guidance;

namespace Vesk.App.Learning;

/// <summary>The menu bar of the worlds, which also leads home.</summary>
[Scriptable]
public sealed class MenuWidgetView_Map : MenuWidgetView
{
    const float HideMargin = 40;

    static readonly (string Panel, string Word)[] Worlds = [("StudyMap", "学习"), ("PracticeMap", "练习"), ("SongBookMap", "演奏")];

    public Button button_cd = null!;

    /// <summary>The tour has taken over the red points.</summary>
    public bool isGuide;

    public static MenuWidgetView_Map? instance => Stage.Current.Live<MenuWidgetView_Map>();

    protected override Vector2 HideAnchorPos => new(0, -HideMargin - rtf.Height);

    protected override string TunerSource
    {
        get
        {
            var panel = app.canvasManager.ReturnTopPanel()?.Node.Name ?? "";
            return $"{Array.Find(Worlds, world => panel.Contains(world.Panel)).Word}世界地图通用导航";
        }
    }

    bool IsOnStudyMap => app.canvasManager.CheckTopPanel(VeskPanel.StudyMapPanel);

    public void GuideSetRedDot(bool b, bool isguide)
    {
        attendanceRedDot.Active = dailyQuestRedDot.Active = mailRedDot.Active = b;
        isGuide = isguide;
    }

    public override void OnCDClick()
    {
        var hasBeenHome = app.canvasManager.RouteHistoryContanins(VeskPanel.TopPanel);
        if (IsOnStudyMap && !hasBeenHome)
            GuideFunnel.Home.Begin($"从学习地图返回的-{Funnels.Grade}");
        base.OnCDClick();
    }

    public override void OnTunerButtonClick()
    {
        if (GuideManager.GetTuner())
            app.guideManager.LiveItem?.MoveUnder(app.canvasManager.Node);
        base.OnTunerButtonClick();
    }

    protected override void Update()
    {
        if (!isGuide)
            base.Update();
    }

    protected override void OnGetDailyQuests(Json_listCurrentDailyQuestsByUserId reply)
    {
        base.OnGetDailyQuests(reply);
        string[] pushes = [NavigationProgressDefine.studyMapGift, NavigationProgressDefine.studyMapTeaching];
        if (IsOnStudyMap && pushes.Any(GuideManager.IsPending))
            dailyQuestRedDot.Active = false;
    }
}
