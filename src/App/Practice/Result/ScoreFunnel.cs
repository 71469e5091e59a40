namespace Vesk.App.Practice;

/// <summary>The analytics path from the start of a song or a game to its stars.</summary>
[Scriptable]
static class ScoreFunnel
{
    const string Start = "从哪里打开分数";

    public static void Begin(string origin) => TallyoInfo.GetInstance().AddTallyoInfo(TallyoKey.ScoreEvent, Start, Start, origin);

    public static void Finish(int stars) => End(stars >= 1 ? $"{stars}星" : "default");

    /// <summary>The learner has left without a result.</summary>
    public static void Abandon() => End("-1");

    static void End(string outcome)
    {
        TallyoInfo.GetInstance().AddTallyoInfo(TallyoKey.ScoreEvent, Start, "得到的分数", outcome);
        TallyoInfo.GetInstance().SendTallyo(TallyoKey.ScoreEvent);
    }
}
