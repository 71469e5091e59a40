using Vesk.App.Guidance;

namespace Vesk.App.Learning;

// What the study map reports.
public sealed partial class StudyMapPanel
{
    void ReportEntry()
    {
        TallyoSender.Send_Entry(TallyoEventID.StudyMap, "进入学习地图");
        var source = GlobalData.isOpenFromWidgets ? "从widget进来的" : "从首页进来的";
        var grade = GlobalData.IsPrimary || GlobalData.IsIntermediate ? Funnels.Grade : "";
        GlobalData.isOpenFromWidgets = false;
        Funnels.Report(TallyoKey.Map, ("学习访问地图学习世界", source), ("学习访问地图第二步", $"study-{grade}"));
        GuideFunnel.StudyMap.Report($"study-{Funnels.Grade}", aspect: "world");
        Tallyo.PageBegin(PageName);
    }

    static void ReportPlanButton() => GuideFunnel.LeadToPlan("从学习地图-我的课时去上课进来的", $"我的课时-StudyMap-{Funnels.Grade}");
}
