namespace Vesk.App.Learning;

/// <summary>What the widgets that lead to a store do on the way.</summary>
static class StoreEntry
{
    static CanvasManager Canvas => CanvasManager.instance;

    /// <summary>Closes the sign-in week or the quest board, whichever is on top.</summary>
    public static void CloseRewardPanel() => Canvas.PopPanel(
        Canvas.CheckTopPanel(VeskPanel.DailyAttendancePanel) ? VeskPanel.DailyAttendancePanel : VeskPanel.DailyQuestPanel);

    /// <summary>Reports from which screen the learner went to the store.</summary>
    public static void SendLog(bool byCoins)
    {
        var grade = GlobalData.CurrentCourseGrade;
        var map = PlaygroundManager.Instance?.GetMapData()?.mapName ?? "";
        var (target, value) =
            GlobalData.IsMusicality ? ("乐感世界", byCoins ? "乐感世界首页" : "乐感世界")
            : TopPanel.GetInstance() != null ? ($"首页-{grade}", "首页")
            : byCoins && Canvas.Contains(VeskPanel.SongBookMapPanel) ? ("演奏地图", "演奏地图")
            : byCoins && Canvas.Contains(VeskPanel.StudyCoursePanel) ? ($"学习世界站点右上角-{grade}", "学习世界课程板")
            : MapName.IsStudyMap(map) ? ($"学习地图-{grade}", "学习地图")
            : MapName.IsPracticeMap(map) ? ($"练习地图-{grade}", "练习地图")
            : ("", "");
        LogSender.Send_Pakage(target, "主动访问");
        TallyoSender.Send_Event_Key_Value(TallyoEventID.Package, "initiativeClick", value);
    }
}
