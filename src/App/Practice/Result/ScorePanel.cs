/*
 * Shows how a song, a game or a trainer run went. Open pushes the panel and hands the figures to
 * Show, which turns the fractions into whole percentages and a star count, stores them, and only
 * then sets up the scene, colours and buttons and restarts the reveal. The helpers read those
 * stored fields, so the fields must be filled first. The stars decide between the passed and the
 * failed scene, the lesson type which rings appear. OnOpen and OnClose form a pair for the page
 * log and the playground events.
 */
using Vesk.App.Learning;
using Vesk.Hearing;

namespace Vesk.App.Practice;

/// <summary>The result of a song, a listening game or the chord trainer.</summary>
[Scriptable]
public sealed partial class ScorePanel : Panel
{
    static readonly Color PassedScoreColor = Color.Rgb(0xFF5552);
    static readonly Color FailedScoreColor = Color.Rgb(0x1D2452);

    public Color passedRingColor;
    public Color failedRingColor;
    public Sprite? guitarLearner;
    public Sprite? ukuleleLearner;
    public Sprite? keyboardLearner;
    public Sprite? listeningLearner;

    int _score;
    int _pitch;
    int _rhythm;
    int _highestScore;
    int _stars;
    string _mapName = "";
    CourseType _courseType = CourseType.Null_Invalid;
    LessonType _lessonType = LessonType.Null_Invalid;
    bool isClose;

    ScoreDataAnim scoreRing = null!;
    ScoreDataAnim pitchRing = null!;
    ScoreDataAnim rhythmRing = null!;
    ScoreDataAnim highestScoreRing = null!;
    ScoreDataAnim gameScoreRing = null!;
    Text finishText = null!;

    /// <summary>
    /// Read once when the page log begins and again when it ends, so both names match only while
    /// the instrument stays the same.
    /// </summary>
    static string PageName => $"分数版_{GlobalData.CurrentInstrument}";

    /// <summary>
    /// The first star is won at ScoreRules.PassMark, so 0.6 passes and 0.59 does not.
    /// </summary>
    bool IsPassed => _stars >= 1;

    bool IsSong => _lessonType == LessonType.Practice;

    bool IsGame => _lessonType == LessonType.Game;

    bool IsOnPlayMap => _mapName == MapName.PlayMap;

    /// <summary>
    /// Looked up afresh at each use and not kept by Show, so it follows the playground manager; its
    /// readers here allow for null.
    /// </summary>
    VeskLesson? Lesson => app.playgroundManager.GetLessonData();

    /// <summary>Null while no result is open.</summary>
    public static ScorePanel? GetInstance() => Stage.Current.Live<ScorePanel>();

    /// <summary>Opens the result of the current lesson over its screen; all figures are fractions.</summary>
    /// <param name="tapped">Why clicked keys or the beats of a drill were missed; null where nothing was clicked or tapped.</param>
    public static void Open(
        float score, float pitch, float rhythm, float highestScore, LessonType lessonType, MissReason? tapped = null)
    {
        var playground = PlaygroundManager.Instance!;
        CanvasManager.instance.PushPanel(VeskPanel.ScorePanel);
        // The panel has to be pushed before this, as GetInstance finds only a live one; without
        // one the result is dropped. A missing map becomes an empty name, a missing course
        // Null_Invalid.
        GetInstance()?.Show(
            score, pitch, rhythm, highestScore,
            playground.GetMapData()?.mapName ?? "", playground.GetCourseData()?.type ?? CourseType.Null_Invalid, lessonType,
            tapped);
    }

    /// <summary>Reveals a result; all figures are fractions.</summary>
    public void Show(
        float score, float pitch, float rhythm, float highestScore, string mapName, CourseType courseType, LessonType lessonType,
        MissReason? tapped = null)
    {
        _score = ScoreRules.Hundredths(score);
        _pitch = ScoreRules.Hundredths(pitch);
        _rhythm = ScoreRules.Hundredths(rhythm);
        _highestScore = ScoreRules.Hundredths(highestScore);
        // Stars are graded from the raw fraction, not from the percentage that was rounded down:
        // 0.8 is stored as 80 and, lying between 0.75 and 0.85, wins two stars.
        _stars = ScoreRules.ScoreToStarLevel(score);
        _mapName = mapName;
        _courseType = courseType;
        _lessonType = lessonType;
        tappedReason = tapped;

        InitActiveState();
        InitTextColor();
        InitButton();
        TallyoLog();
        InitFavorite();
        // The reveal comes last, when the texts, colours and buttons it builds on are already set
        // for this result.
        RestartRoutine(StartShow());
    }

    /// <summary>
    /// The id must not be empty, or a lesson without an id could match a plan that names none.
    /// </summary>
    public bool IsClockInPractice() =>
        MapName.IsStudyMap(_mapName) && IsSong && Lesson is { id.Length: > 0 } lesson
        && app.userManager.plan.GetCheckInLessonId() == lesson.id;

    public override void OnOpen()
    {
        LuaInterfaces.GetInstance().PageBegin_Lua(PageName);
        if (app.canvasManager.mainViews.Find(nameof(VeskPanel.SongBookIndexPanel)) is not null)
            TallyoSender.Send_SongBookIndex("演奏完成(显示分数面板)");
        LoadBiscuits();
        isClose = false;
        // Both handlers are taken off again in OnClose; one left behind would let the manager call
        // a closed panel.
        app.playgroundManager.SendProgressEvent += OnPracticeDataReturn;
        app.playgroundManager.Abandoned += StopWaiting;
    }

    public override void OnClose()
    {
        LuaInterfaces.GetInstance().PageEnd_Lua(PageName);
        app.playgroundManager.SendProgressEvent -= OnPracticeDataReturn;
        app.playgroundManager.Abandoned -= StopWaiting;
        AudioManager.Instance.StopMusic();
        // Without a running exercise the whole assignment is skipped.
        Exercise?.Filming.isScreenRecording = false;
        isClose = true;
    }

    public override void OnFrozen()
    {
        base.OnFrozen();
        passEffect.Active = unPassEffect.Active = false;
        // Drops the steps still waiting for their time, so that none of them runs while the panel
        // is frozen.
        CancelDelayed();
    }

    protected override void OnCreate()
    {
        scoreRing = Node.Require<ScoreDataAnim>("_Score");
        pitchRing = Node.Require<ScoreDataAnim>("_Pitch");
        rhythmRing = Node.Require<ScoreDataAnim>("_Rhythm");
        highestScoreRing = Node.Require<ScoreDataAnim>("_HighestScore");
        gameScoreRing = Node.Require<ScoreDataAnim>("_GameScore");
        finishText = Node.Require<Text>("_FinishText");
        FindButtons();
    }

    void InitActiveState()
    {
        // A song shows the pitch, rhythm and best rings and the finish text, a game its own ring;
        // for another lesson type these all stay hidden.
        pitchRing.Node.Active = rhythmRing.Node.Active = highestScoreRing.Node.Active = finishText.Node.Active = IsSong;
        gameScoreRing.Node.Active = IsGame;
        ShowReason();
        Node["PassedScene"].Active = IsPassed;
        Node["FailedScene"].Active = !IsPassed;
        Node.Require<Text>("Title").Value = Lesson?.chineseName ?? "";
        // Whatever is not one of the three named instruments gets the listening picture.
        Node.Require<Image>("Learner").Sprite = GlobalData.CurrentInstrument switch
        {
            Instrument.Guitar => guitarLearner,
            Instrument.Ukulele => ukuleleLearner,
            Instrument.Keyboard => keyboardLearner,
            _ => listeningLearner,
        };
    }

    void InitTextColor()
    {
        scoreRing.Node.Require<Text>("Value").Color = IsPassed ? PassedScoreColor : FailedScoreColor;
        scoreRing.Tint(IsPassed ? passedRingColor : failedRingColor);
    }

    void TallyoLog()
    {
        ScoreFunnel.Finish(_stars);
        // The funnel above hears of each result, this event only of guitar and ukulele. With no
        // lesson the name part stays empty, as in "/2星".
        if (GlobalData.IsGuitar || GlobalData.IsUkulele)
            TallyoSender.Send_Event_Key_Value(Funnels.CourseEvent, "Show", $"{Lesson?.chineseName}/{_stars}星");
    }
}
