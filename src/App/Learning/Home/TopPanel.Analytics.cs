/*
 * Reports visits and taps on the home screen to the analytics. OnOpenTallyoLog runs once per
 * opening and sends the guide step and the visit record; the click methods run from the panel's
 * button handlers. The methods are static and keep no state here, so what carries over between
 * calls lives in GuideFunnel and TallyoInfo.
 */
using Vesk.App.Guidance;

namespace Vesk.App.Learning;

// What the home screen reports.
public sealed partial class TopPanel
{
    /// <summary>
    /// Built afresh at each call from the current instrument, for example 首页-Guitar.
    /// </summary>
    static string PageName => $"首页-{GlobalData.CurrentInstrument}";

    static void SendSellingPoint() => LogSender.Send_Navigation("TopPanelFirstOpen");

    static void OnOpenTallyoLog()
    {
        const string visit = "访问首页";
        const string afterSignIn = "登录后访问的";
        if (!GuideFunnel.Home.IsBegun)
            GuideFunnel.Home.Begin(afterSignIn);
        Funnels.Send(TallyoKey.Guide, GuideFunnel.Home.Name);
        if (GuideFunnel.Home.IsPending)
            GuideManager.MarkDone(GuideFunnel.Home.Key);

        var funnels = TallyoInfo.GetInstance();
        // An entry already stored under this key keeps its own source; the sign-in source is
        // filled in only when there is none.
        if (!funnels.Contains(TallyoKey.TopPanel))
            funnels.AddTallyoInfo(TallyoKey.TopPanel, visit, visit, afterSignIn);
        funnels.AddTallyoInfo(TallyoKey.TopPanel, visit, "访问首页_type", $"Home-{Funnels.Grade}");
        funnels.SendTallyo(TallyoKey.TopPanel);
        funnels.Clear(TallyoKey.TopPanel);
    }

    static void ClickButtonTallyoLog(string world) => Funnels.Report(TallyoKey.HomeOperation, ("首页操作", world));

    static void OnMyPlanClickTallyoLog() => GuideFunnel.LeadToPlan("从首页-我的课时去上课进来的", $"我的课时-首页-{Funnels.Grade}");

    // Tells developers how to see the tour again.
    static void LogResetCommand()
    {
        var address = IOTools.Combine(UConfig.GetServerConfig()["GameServer"].Text, "user/resetOneUserByUserId");
        Logger.Log("net", $"Reset:curl -X PUT {address} -d userId={ServerInterface.getUserId()} -d fullNavigation=false");
    }
}
