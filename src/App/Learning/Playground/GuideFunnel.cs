namespace Vesk.App.Learning;

/// <summary>The analytics funnels that tell from where a learner first reached a screen.</summary>
public static class GuideFunnel
{
    /// <summary>The current grade, as the funnels write it.</summary>
    public static string Grade => GlobalData.CurrentCourseGrade.ToString().ToLowerInvariant();

    public static bool IsPending(string key) => UserManager.Instance?.me?.CheckNavigation(key) == true;

    public static void Begin(string step, string source)
    {
        TallyoInfo.GetInstance().AddTripleFirstTallyoInfo(TallyoKey.Guide, step);
        TallyoInfo.GetInstance().AddTripleTallyoInfo(TallyoKey.Guide, step, step, $"{step}_source", source);
    }

    /// <summary>Sends a funnel, and records its key so that it isn't begun again.</summary>
    public static void Send(string step, string key)
    {
        TallyoInfo.GetInstance().SendTripleTallyo(TallyoKey.Guide, step);
        if (IsPending(key))
            UserManager.Instance?.SetUserNavigationProgress(key);
    }

    /// <summary>Reports where the first visit of a place came from.</summary>
    public static void SendFirstVisit(string navigationKey, string place, string source)
    {
        if (!IsPending(navigationKey))
            return;
        Begin(place, source);
        Send(place, navigationKey);
    }
}
