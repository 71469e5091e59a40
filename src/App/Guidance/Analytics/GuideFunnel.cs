using static Vesk.App.Account.NavigationProgressDefine;

namespace Vesk.App.Guidance;

/// <summary>
/// A step that a learner takes for the first time. Its funnel is begun by whatever leads there, and sent when it happens.
/// </summary>
/// <param name="Key">Recorded for the learner when the funnel is sent, so that it is never begun again.</param>
public sealed record GuideFunnel(string Key, string Name)
{
    public static readonly GuideFunnel Home = new(tallyoGuideTopPanel, "首页第一次");
    public static readonly GuideFunnel StudyMap = new(tallyoGuideStudyMapPanel, "学习地图第一次（新用户登录后访问）");
    public static readonly GuideFunnel PracticeMap = new(tallyoGuidePracticeMapPanel, "练习地图第一次");
    public static readonly GuideFunnel SongBook = new(tallyoGuideSongBookMapPanel, "演奏地图第一次");
    public static readonly GuideFunnel StudyBoard = new(tallyoGuideStudyLesson, "学习课程板第一次");
    public static readonly GuideFunnel PracticeBoard = new(tallyoGuidePracticeLesson, "练习课程板第一次");
    public static readonly GuideFunnel Plan = new(tallyoGuidePlanPanel, "我的课时第一次");
    public static readonly GuideFunnel PlanStart = new(tallyoGuidePlanEntry, "去上课第一次");
    public static readonly GuideFunnel FirstVideo = new(tallyoGuideFirstVideo, "点击第一个视频（0-0-video）");
    public static readonly GuideFunnel IntroQuestion = new(tallyoGuideNewMoviePanel, "访问导航询问页面");

    public static readonly GuideFunnel Tuner = new(tallyoGuideTunerPanel, "调音页第一次");
    public static readonly GuideFunnel TunerVideo = new(tallyoGuideTunerDemonstration, "点击调音导航视频第一次");
    public static readonly GuideFunnel TunerManual = new(tallyoGuideTunerManual, "切换到手动调音");
    public static readonly GuideFunnel TunerFinish = new(tallyoGuideTunerFinish, "调音完成的第一次");
    public static readonly GuideFunnel TunerTeacher = new(tallyoGuideTunerTeacherFirst, "触发调音导航25秒老师动效");
    public static readonly GuideFunnel TunerTeacherAgain = new(tallyoGuideTunerTeacherSecond, "触发调音导航50秒老师动效");

    public static readonly GuideFunnel SongVideo = new(practiceVideo, "点击歌曲导航视频第一次");
    public static readonly GuideFunnel SongMissHint = new(practiceMissFirst, "触发歌曲导航15秒动效");
    public static readonly GuideFunnel SongTeacherHint = new(practiceMissSecond, "触发歌曲导航30秒老师动效");
    public static readonly GuideFunnel FirstMiss = new(tallyoGuideFirstMiss, "触发第一首歌miss提醒动效");
    public static readonly GuideFunnel GuideButtonAfterMiss = new(tallyoGuideFirstMissGuideButton, "触发第一首歌miss提醒动效后，点击新手教学");

    public bool IsPending => GuideManager.IsPending(Key);

    public bool IsBegun => TallyoInfo.GetInstance().ContainsTriple(TallyoKey.Guide, Name);

    /// <summary>Notes where the learner comes from, unless the step has been taken before.</summary>
    public void Begin(string? source, string aspect = "source")
    {
        if (IsPending)
            Funnels.Begin(TallyoKey.Guide, Name, source is null ? [] : [(aspect, source)]);
    }

    /// <summary>The step has happened; only the first time is sent.</summary>
    public void Send()
    {
        if (!IsPending)
            return;
        Funnels.Send(TallyoKey.Guide, Name);
        GuideManager.MarkDone(Key);
    }

    public void Report(string? source = null, string aspect = "source")
    {
        Begin(source, aspect);
        Send();
    }

    /// <summary>A button to the tuner was pressed. The tuner sends the funnels of its steps as they happen.</summary>
    public static void LeadToTuner(string source)
    {
        Tuner.Report(source);
        foreach (var funnel in new[] { TunerVideo, TunerManual, TunerFinish, TunerTeacher, TunerTeacherAgain })
            funnel.Begin(source);
    }

    /// <summary>A button to the study plan was pressed. The plan sends the last funnel when a lesson is started.</summary>
    public static void LeadToPlan(string boardSource, string planSource)
    {
        foreach (var funnel in new[] { StudyBoard, Plan, PlanStart })
        {
            if (funnel.IsPending)
                TallyoSender.Send_Click(TallyoEventID.ProsonalPeriod, "点击\"去上课\"");
        }
        StudyBoard.Report(boardSource);
        Plan.Report(planSource);
        PlanStart.Begin(planSource);
    }
}
