namespace Vesk.App.Guidance;

/// <summary>The funnels of the first song's guide: begun on the way to the song, sent when their step happens.</summary>
static class SongGuideFunnels
{
    const string Finished = "成功完成第一首歌曲导航";

    public static readonly Step Video = new(NavigationProgressDefine.practiceVideo, "点击歌曲导航视频第一次");
    public static readonly Step MissHint = new(NavigationProgressDefine.practiceMissFirst, "触发歌曲导航15秒动效");
    public static readonly Step TeacherHint = new(NavigationProgressDefine.practiceMissSecond, "触发歌曲导航30秒老师动效");

    /// <summary>Begins those that have not been sent yet.</summary>
    public static void Begin(string source)
    {
        if (GuideManager.GetPracticeFinish())
            GuideFunnel.Begin(Finished, source);
        foreach (var step in (Step[])[Video, MissHint, TeacherHint])
            step.Begin(source);
    }

    public static void SendFinished()
    {
        if (!GuideManager.GetPracticeFinish())
            return;
        TallyoInfo.GetInstance().SendTripleTallyo(TallyoKey.Guide, Finished);
        GuideManager.SetPracticeFinish();
    }

    /// <summary>A funnel that is sent once in a learner's life.</summary>
    public sealed record Step(string Key, string Funnel)
    {
        public void Begin(string source)
        {
            if (GuideFunnel.IsPending(Key))
                GuideFunnel.Begin(Funnel, source);
        }

        public void Send()
        {
            if (GuideFunnel.IsPending(Key))
                GuideFunnel.Send(Funnel, Key);
        }
    }
}
