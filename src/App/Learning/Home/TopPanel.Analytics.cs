namespace Vesk.App.Learning;

// What the home screen reports.
public sealed partial class TopPanel
{
    internal const string FirstVisitKey = "tallyoGuideTopPanel";
    internal const string FirstVisitStep = "首页第一次";

    // The last funnel is sent by the plan, when the learner goes on to a lesson.
    static readonly (string Key, string Step, string Source, bool IsSent)[] PlanFunnels =
    [
        ("tallyoGuideStudyLesson", "学习课程板第一次", "从首页-我的课时去上课进来的", true),
        ("tallyoGuidePlanPanel", "我的课时第一次", "我的课时-首页-{0}", true),
        ("tallyoGuidePlanEntry", "去上课第一次", "我的课时-首页-{0}", false),
    ];

    static string PageName => $"首页-{GlobalData.CurrentInstrument}";

    static void SendSellingPoint()
    {
        new LogRequest("NavigationProgress").set("target", "TopPanelFirstOpen").send();
        TallyoSender.Send_Guide("TopPanelFirstOpen");
    }

    static void OnOpenTallyoLog()
    {
        const string visit = "访问首页";
        const string afterSignIn = "登录后访问的";

        var funnels = TallyoInfo.GetInstance();
        if (GuideFunnel.IsPending(FirstVisitKey) && !funnels.ContainsTriple(TallyoKey.Guide, FirstVisitStep))
            GuideFunnel.Begin(FirstVisitStep, afterSignIn);
        GuideFunnel.Send(FirstVisitStep, FirstVisitKey);
        if (!funnels.Contains(TallyoKey.TopPanel))
            funnels.AddTallyoInfo(TallyoKey.TopPanel, visit, visit, afterSignIn);
        funnels.AddTallyoInfo(TallyoKey.TopPanel, visit, "访问首页_type", $"Home-{GuideFunnel.Grade}");
        funnels.SendTallyo(TallyoKey.TopPanel);
        funnels.Clear(TallyoKey.TopPanel);
    }

    static void ClickButtonTallyoLog(string world)
    {
        TallyoInfo.GetInstance().AddTallyoInfo(TallyoKey.HomeOperation, "首页操作", "首页操作", world);
        TallyoInfo.GetInstance().SendTallyo(TallyoKey.HomeOperation);
    }

    static void OnMyPlanClickTallyoLog()
    {
        foreach (var (key, step, source, isSent) in PlanFunnels.Where(funnel => GuideFunnel.IsPending(funnel.Key)))
        {
            TallyoSender.Send_Click(TallyoEventID.ProsonalPeriod, "点击\"去上课\"");
            GuideFunnel.Begin(step, string.Format(source, GuideFunnel.Grade));
            if (isSent)
                GuideFunnel.Send(step, key);
        }
    }

    // For developers who want to see the tour again.
    static void LogResetCommand()
    {
        var address = IOTools.Combine(UConfig.GetServerConfig()["GameServer"].Text, "user/resetOneUserByUserId");
        Logger.Log("net", $"Reset:curl -X PUT {address} -d userId={ServerInterface.getUserId()} -d fullNavigation=false");
    }
}
