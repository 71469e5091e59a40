namespace Vesk.App.Learning;

public sealed partial class StudyMapPanel
{
    const string PlanClickText = "点击\"去上课\"";
    const string MapFunnel = "学习访问地图学习世界";
    const string FirstVisitFunnel = "学习地图第一次（新用户登录后访问）";

    static string PageName => $"学习地图-{GlobalData.CurrentInstrument}";

    static TallyoInfo Funnels => TallyoInfo.GetInstance();

    void ReportEntry()
    {
        TallyoSender.Send_Entry(TallyoEventID.StudyMap, "进入学习地图");
        Funnels.AddTallyoInfo(TallyoKey.Map, MapFunnel, MapFunnel, GlobalData.isOpenFromWidgets ? "从widget进来的" : "从首页进来的");
        GlobalData.isOpenFromWidgets = false;
        var grade = GlobalData.IsPrimary || GlobalData.IsIntermediate ? GradeName : "";
        Funnels.AddTallyoInfo(TallyoKey.Map, MapFunnel, "学习访问地图第二步", $"study-{grade}");
        Funnels.SendTallyo(TallyoKey.Map);
        if (IsPending(NavigationProgressDefine.tallyoGuideStudyMapPanel))
        {
            Funnels.AddTripleFirstTallyoInfo(TallyoKey.Guide, FirstVisitFunnel);
            Funnels.AddTripleTallyoInfo(
                TallyoKey.Guide, FirstVisitFunnel, FirstVisitFunnel, $"{FirstVisitFunnel}_world", $"study-{GradeName}");
            GuideFunnel.Send(FirstVisitFunnel, NavigationProgressDefine.tallyoGuideStudyMapPanel);
        }
        Tallyo.PageBegin(PageName);
    }

    void ReportPlanButton()
    {
        var source = $"我的课时-StudyMap-{GradeName}";
        (string Key, string Funnel, string Source, bool EndsHere)[] firstTimes =
        [
            (NavigationProgressDefine.tallyoGuideStudyLesson, "学习课程板第一次", "从学习地图-我的课时去上课进来的", true),
            (NavigationProgressDefine.tallyoGuidePlanPanel, "我的课时第一次", source, true),
            (NavigationProgressDefine.tallyoGuidePlanEntry, "去上课第一次", source, false),
        ];
        foreach (var first in firstTimes.Where(first => IsPending(first.Key)))
        {
            TallyoSender.Send_Click(TallyoEventID.ProsonalPeriod, PlanClickText);
            GuideFunnel.Begin(first.Funnel, first.Source);
            if (first.EndsHere)
                GuideFunnel.Send(first.Funnel, first.Key);
        }
    }
}
