namespace Vesk.App.Guidance;

/// <summary>The funnels of the first song's guide. Its end counts once for each instrument.</summary>
static class SongGuideFunnels
{
    const string Finished = "成功完成第一首歌曲导航";

    /// <summary>Begins those that have not been sent yet.</summary>
    public static void Begin(string source)
    {
        if (GuideManager.GetPracticeFinish())
            Funnels.Begin(TallyoKey.Guide, Finished, ("source", source));
        GuideFunnel.SongVideo.Begin(source);
        GuideFunnel.SongMissHint.Begin(source);
        GuideFunnel.SongTeacherHint.Begin(source);
    }

    public static void SendFinished()
    {
        if (!GuideManager.GetPracticeFinish())
            return;
        Funnels.Send(TallyoKey.Guide, Finished);
        GuideManager.SetPracticeFinish();
    }
}
