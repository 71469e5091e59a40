namespace Vesk.App.Native;

/// <summary>What the tuner page tells analytics and the log server about its help.</summary>
static class TunerReports
{
    const string PlainSource = "调音普通";
    const string GuidedSource = "调音导航";

    static TallyoInfo Funnels => TallyoInfo.GetInstance();

    public static void Click(string what) => TallyoSender.Send_Click(TallyoEventID.Tuner, what);

    public static void FirstOpen(string target)
    {
        new LogRequest("NavigationProgress").set("target", target).send();
        TallyoSender.Send_Guide(target);
    }

    public static void GuideStep(string step)
    {
        Funnels.AddTripleFirstTallyoInfo(TallyoKey.Guide, step);
        Funnels.SendTripleTallyo(TallyoKey.Guide, step);
    }

    /// <summary>Sends, once for each learner, a funnel that the key to the tuner has begun.</summary>
    public static void FirstTime(string navigationKey, string step)
    {
        if (UserManager.Instance is not { me: { } me } users || !me.CheckNavigation(navigationKey))
            return;
        Funnels.SendTripleTallyo(TallyoKey.Guide, step);
        users.SetUserNavigationProgress(navigationKey);
    }

    public static void BeginTeacherFunnels()
    {
        foreach (var funnel in new[] { "打开老师弹窗", "老师弹窗里复制ID" })
        {
            Funnels.AddTripleFirstTallyoInfo(TallyoKey.Teacher, funnel);
            Funnels.AddTripleTallyoInfo(TallyoKey.Teacher, funnel, funnel, $"{funnel}_source", PlainSource);
        }
    }

    public static void TeacherSource(bool guided)
    {
        foreach (var funnel in new[] { TallyoKey.TeacherEntry, TallyoKey.TeacherClick })
            Funnels.AddTallyoInfo(funnel, "source", "source", guided ? GuidedSource : PlainSource);
    }
}
