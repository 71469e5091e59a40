namespace Vesk.App.Api;

/// <summary>The shapes in which screens report their funnels to <see cref="TallyoInfo"/>.</summary>
public static class Funnels
{
    static TallyoInfo Steps => TallyoInfo.GetInstance();

    /// <summary>Sends a whole path at once.</summary>
    public static void Report(TallyoKey key, params (string Step, string Value)[] path)
    {
        foreach (var (step, value) in path)
            Steps.AddTallyoInfo(key, path[0].Step, step, value);
        Steps.SendTallyo(key);
    }

    /// <summary>Starts one of a key's parallel funnels anew, with what is known so far about its step.</summary>
    public static void Begin(TallyoKey key, string name, params (string Aspect, string Value)[] details)
    {
        Steps.AddTripleFirstTallyoInfo(key, name);
        foreach (var (aspect, value) in details)
            Steps.AddTripleTallyoInfo(key, name, name, $"{name}_{aspect}", value);
    }

    public static void Send(TallyoKey key, string name) => Steps.SendTripleTallyo(key, name);

    /// <summary>The current grade, as the funnels write it.</summary>
    public static string Grade => GlobalData.CurrentCourseGrade.ToString().ToLowerInvariant();

    /// <summary>The event under which taps on the current instrument's courses are counted.</summary>
    public static TallyoEventID CourseEvent => GlobalData.CurrentInstrument switch
    {
        Instrument.Guitar => TallyoEventID.Course_Guitar,
        Instrument.Ukulele => TallyoEventID.Course_Ukulele,
        _ => TallyoEventID.Course_Piano,
    };

    public static void GradeSwitched(string place, string grade) =>
        Report(TallyoKey.SwitchMap, ("学习首页切换地图", place), ("学习首页切换地图等级", grade));

    public static void CourseOpened(string source, string world) =>
        Report(TallyoKey.Course, ("学习访问课程板", source), ("世界和等级", $"{world}-{Grade}"));
}
