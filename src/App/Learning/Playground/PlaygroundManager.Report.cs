using System.Globalization;
using Vesk.App.Practice;
using MapNames = Vesk.App.Learning.MapName;

namespace Vesk.App.Learning;

// Reporting a finished lesson. Best score and next lesson show at once; biscuits, level and new courses come with the reply.
public sealed partial class PlaygroundManager
{
    readonly Dictionary<string, List<Json_courses>> openedCourses = [];
    readonly HashSet<string> learntMaps = [];

    public event Action<Json_progress>? SendProgressEvent;

    /// <summary>The courses that the server has opened and the grade's study map is still to celebrate.</summary>
    public List<Json_courses> newEnabledCourses => openedCourses.GetValueOrDefault(MapNames.StudyMap) ?? [];

    bool IsOnStudyMap => MapNames.IsStudyMap(GetMapData()?.mapName ?? "");

    /// <summary>Whether a study map has just been learnt to its end and hasn't said so yet. It is told once.</summary>
    public bool TakeLearntAll(string mapName) => learntMaps.Remove(mapName);

    /// <summary>Takes up what the study map hasn't celebrated yet, perhaps since an earlier run.</summary>
    public void RecallNews()
    {
        var mapName = MapNames.StudyMap;
        if (app.userManager.me is not { } me || MapNews.Take(mapName) is not { } news)
            return;
        if (news.isJustLearntAll)
            learntMaps.Add(mapName);

        // Whoever has finished the opened course too, on another device, has celebrated it there.
        if (news.enabledCourses.Exists(opened => GetCourseState(mapName, ServerText.Int(opened.order) + 1)?.isReached == true))
            return;

        // A level that an earlier run has reached has none yet, even if this run has opened a course.
        var isSplashLoaded = me.isReachedNewLevel && newEnabledCourses.Count > 0;
        me.isReachedNewLevel = news.isReachedNewLevel;
        GetMapData(mapName)?.coursePassAddBiscuit = news.biscuits;
        if (newEnabledCourses.Count == 0)
            openedCourses[mapName] = news.enabledCourses;
        if (news.isReachedNewLevel && !isSplashLoaded && me.MyLevel is { } level)
            app.resourceManager.LoadLevelSplash(level.levelNum);
    }

    /// <summary>Reports the current lesson with the scores that its state holds.</summary>
    public void FinishCurrentLesson()
    {
        SendProgress(GetLessonData()?.lessonType ?? LessonType.Null_Invalid);
        GetLessonState()?.Finish();
        OpenNextLesson();
    }

    /// <param name="score">From 0 to 100.</param>
    public void SendGameScoreToServer(int score)
    {
        (GetLessonState() as GameState)?.score = score / 100f;
        FinishCurrentLesson();
    }

    public void SendProgress(LessonType lessonType)
    {
        if (NewReport(lessonType) is not { } report)
            return;
        var reported = GetLessonState();
        var film = PracticeManager.GetInstance()?.film;
        reported?.lessonGetBiscuitNum = 0;
        app.userManager.plan.isJustPassedOneStudyPlanDay = false;
        Send(report, reply =>
        {
            film?.SetBeyond(ServerText.Float(reply.leadingRatio));
            OnSendProgress(reply, reported);
        });
    }

    /// <param name="reported">The state of the lesson that the reply is about; the learner may have moved on since.</param>
    public void OnSendProgress(Json_progress reply, LessonState? reported = null)
    {
        var state = reported ?? GetLessonState();
        state?.SetBiscuit(reply);
        if (state is VideoState && !GlobalData.IsKeyboard && reply.enabledCourses.Count == 0)
            EndQuietly();
        else
            Announce(reply, state);
    }

    /// <summary>Opens a course of the study map on this device.</summary>
    public void EnableOneCourse(string mapName, int order)
    {
        if (mapName == mapNameField)
            CourseIndex = order;
        GetCourseState(MapNames.StudyMap, order)?.Reach();
    }

    static string ServerName(LessonType type) => type.ToString().ToLowerInvariant();

    static string Number(float value) => value.ToString("G7", CultureInfo.InvariantCulture);

    Http_createOne_progress? NewReport(LessonType lessonType)
    {
        if (lessonType == LessonType.Null_Invalid || GetLessonData() is not { } lesson || GetLessonState() is not { } state)
        {
            Abandon("LessonType Error!");
            return null;
        }
        var scored = state as ScoredState;
        var song = state as PracticeState;
        return new Http_createOne_progress
        {
            userId = ServerInterface.getUserId(),
            lessonId = lesson.id,
            studyPlanName = IsOnStudyMap && !GlobalData.IsMusicality ? GlobalData.StudyPlanName : "",
            courseId = GetCourseData()?.id ?? "",
            lessonType = ServerName(lessonType),
            pitch = Number(song?.pitchScore ?? -1),
            rhythm = Number(song?.rhythmScore ?? -1),
            progress = Number(song?.progress ?? 1),
            score = Number(scored?.score ?? 1),
            musicCell = Number(ScoreRules.Hundredths(scored?.score ?? 0)),
            isFromChallenge = "false",
            duration = Number(song is { score: < ScoreRules.PassMark } ? song.duration : 0),
        };
    }

    // Whoever has locked the screen for the reply gets to know that it will take a while.
    void Send(Http_createOne_progress report, Action<Json_progress> onReply)
    {
        report.SetHttpErrorHandle(_ => Abandoned?.Invoke());
        report.SetOnNetError(() => Abandoned?.Invoke());
        report.Send(onReply);
    }

    void OpenNextLesson()
    {
        switch (GetLessonState())
        {
            case VideoState when GetCourseState()?.EnableNextLesson() == true:
                StudyCourseManager.GetInstance()?.UpdateAllLessonItemsView();
                if (GetCourseData()?.order == 0)
                    break;
                app.userManager.LoadPlan();
                StudyCourseManager.GetInstance()?.scrollController.RollRight();
                break;
            case ScoredState { score: >= ScoreRules.PassMark } state
                when IsOnStudyMap && GetCourseState()?.EnableNextLesson() == true:
                state.isGoToNextLesson = true;
                break;
        }
    }

    void EndQuietly()
    {
        AppLog.Info("Create Progress Success");
        app.userManager.plan.needRefresh = true;
        Abandoned?.Invoke();
    }

    void Announce(Json_progress reply, LessonState? state)
    {
        Logger.Log($"Progress of a lesson of the type {reply.lessonType}");
        state?.SetData(reply);
        foreach (var handler in Delegate.EnumerateInvocationList(SendProgressEvent))
            Stage.Guard(() => handler(reply), Node);
        // By now the learner may have chosen another grade. The map of this one finds its news when it opens.
        if (reply.mapName != MapNames.StudyMap)
            return;
        if (app.userManager.me is { isReachedNewLevel: true, MyLevel: { } level })
        {
            AppLog.Info($"new level order:{level.levelNum}");
            app.resourceManager.LoadLevelSplash(level.levelNum);
        }
        if (reply.enabledCourses.Count == 0)
            return;
        // The map celebrates and opens only the first course of the latest list; the others must not stay locked.
        foreach (var course in newEnabledCourses.Concat(reply.enabledCourses.Skip(1)))
            GetCourseState(MapNames.StudyMap, ServerText.Int(course.order))?.Reach();
        openedCourses[MapNames.StudyMap] = [.. reply.enabledCourses];
    }
}
