using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.App.Social;

/// <summary>
/// The result of a song or game as a card for friends, and beside it, on the study map, the card of the plan day.
/// </summary>
[Scriptable]
public sealed class SharePanel : PerformanceSharePanel
{
    const int FirstGameName = 301321;
    const int FirstGameText = 301310;
    const int NamedGames = 4;

    // The ground is a record, which turns on with each tab.
    const float TurnOfRecord = 20;
    const float SecondsToTurn = 0.3f;

    public Node single = null!;
    public Node lesson = null!;
    public Node toggleSingleLesson = null!;
    public Node toggleScoreRecord = null!;
    public Toggle toggleSingle = null!;
    public Toggle toggleLesson = null!;
    public Toggle toggleScore = null!;
    public Toggle toggleRecord = null!;
    public RawImage singleRawImage = null!;
    public Image ground = null!;
    public List<Graphic> marks = [];
    public List<Graphic> onMarks = [];
    public float tapeHeight;
    public float lessonTapeHeight;
    public FriendCode code = null!;
    public Vector2 codePlace;
    public Vector2 lessonCodePlace;
    public List<Graphic> codeMarks = [];
    public List<CardTheme> guitar = [];
    public List<CardTheme> ukulele = [];
    public List<CardTheme> keyboard = [];

    CardTheme theme = null!;
    bool paysFirstShare;

    /// <summary>Null while no card is open.</summary>
    public static SharePanel? Instance => Stage.Current.Live<SharePanel>();

    protected override Node Card => toggleLesson.IsOn ? lesson : single;

    string Target => $"{(toggleLesson.IsOn ? "studyPlanDay" : "practice")}-{(toggleRecord.IsOn ? "audio" : "score")}";

    string Map => app.playgroundManager.GetMapData()?.mapName ?? "";

    string World => MapName.GetCurrentMapName() + (MapName.IsSongBookMap(Map) ? "" : $"-{Funnels.Grade}");

    string ShareTarget => toggleLesson.IsOn ? "StudyPlanDay" : "Practice";

    public override void OnOpen()
    {
        base.OnOpen();
        var data = app.playgroundManager.GetLessonData();
        toggleSingleLesson.Active = MapName.IsStudyMap(Map) && !GlobalData.isCollectionPanel
            && app.userManager.plan.GetPlanDayByContentId(data?.id) is { IsFinished: true };
        toggleScoreRecord.Active = AppConst.IsRegion_CN && !GlobalData.IsKeyboard && shareMusic.mp3Path != "";
        ChooseTheme();
        ShowResult(data);
        OnTabChanged(false);
        OpenClockIn();
        LogOpening(data);
    }

    /// <summary>A game leaves no recording.</summary>
    public void ShowShareMusic(bool isShow)
    {
        toggleScoreRecord.Active = false;
        (isShow ? toggleRecord : toggleScore).IsOn = true;
        OnTabChanged(false);
    }

    /// <summary>Some games have a sentence of their own in the place of pitch and rhythm, for who has passed them.</summary>
    public void SetGuitarGameShareText(string guitarGameName)
    {
        var index = Enumerable.Range(0, NamedGames)
            .FirstOrDefault(i => StrRes.GetText($"{FirstGameName + i}") == guitarGameName, -1);
        single["Hit"].Active = single["Rythem"].Active = false;
        var isPassed = (app.playgroundManager.GetLessonState() as ScoredState)?.score >= ScoreRules.PassMark;
        single.Require<Text>("GameText").Value = index < 0 || !isPassed ? "" : StrRes.GetText($"{FirstGameText + index}");
    }

    /// <summary>Opens on the day's card if this song has just finished a plan day, and else on the song's own.</summary>
    public void OpenClockIn()
    {
        var plan = app.userManager.plan;
        var lessonId = app.playgroundManager.GetLessonData()?.id ?? "";
        if (toggleSingleLesson.Active && plan.isJustPassedOneStudyPlanDay && plan.CheckOpenClockIn(lessonId))
            toggleLesson.IsOn = true;
    }

    /// <summary>The card has opened by itself after the first song: sharing it is rewarded once.</summary>
    public void PromiseReward() => paysFirstShare = true;

    public override void OnShareButtonClick()
    {
        LogShareClick();
        base.OnShareButtonClick();
    }

    public void OnTabChanged(bool isOn)
    {
        single.Active = toggleSingle.IsOn;
        lesson.Active = toggleLesson.IsOn;
        shareMusic.Node.Active = toggleRecord.IsOn;
        shareMusic.Node.Y = toggleLesson.IsOn ? lessonTapeHeight : tapeHeight;
        code.Node.AnchoredPosition = toggleLesson.IsOn ? lessonCodePlace : codePlace;
        codeMarks.ForEach(mark => mark.Color = toggleLesson.IsOn ? Color.White : theme.marks);
        ground.Color = toggleLesson.IsOn ? lesson.Require<PlanDayCard>().Look.ground : theme.ground;
        if (!toggleScoreRecord.Active)
            shareButton.Node.X = 0;
        if (!isOn)
            return;
        var gloss = Node["Gloss"];
        gloss.TweenRotation(gloss.Rotation - TurnOfRecord, SecondsToTurn).Ease(Ease.OutQuad);
        new LogRequest("SwitchShareTab").set("target", Target).send();
    }

    protected override void LogOffer()
    {
        var score = (app.playgroundManager.GetLessonState() as ScoredState)?.score ?? 0;
        TallyoSender.Send_ScoreShareConnection(ScoreRules.ScoreToStarLevel(score));
        base.LogOffer();
    }

    protected override void OnShared(PlatformType platform)
    {
        if (toggleLesson.IsOn)
        {
            lesson.Require<PlanDayCard>().CheckIn();
        }
        else
        {
            new Http_createOneShareActivity
            {
                userId = ServerInterface.getUserId(),
                lessonId = app.playgroundManager.GetLessonData()?.id ?? "",
                targetDestination = "practiceScore",
            }.Send();
        }
        new LogRequest("finishOneShare").set("target", ShareTarget).set("context", Target)
            .set("action", platform.ToString()).send();
        if (paysFirstShare)
            app.campaignManager.Redeem_20180501SharePromote();
        paysFirstShare = false;
    }

    void ChooseTheme()
    {
        var themes = GlobalData.IsKeyboard ? keyboard : GlobalData.IsUkulele ? ukulele : guitar;
        var index = Stage.Random.Next(themes.Count);
        Logger.Log("login", $"随机数{index}");
        theme = themes[index];
        ResourceManager.Instance.LoadShareImageFromLocal(index, picture => singleRawImage.Texture = picture);
        marks.ForEach(mark => mark.Color = theme.marks);
        onMarks.ForEach(mark => mark.Color = theme.hill);
    }

    void ShowResult(VeskLesson? data)
    {
        var state = app.playgroundManager.GetLessonState() as ScoredState;
        var song = state as PracticeState;
        var score = state?.score ?? 0;
        Set("practiceName", data?.chineseName ?? "");
        Set("score", $"{ScoreRules.Hundredths(score)}");
        Set("name", app.userManager.me?.EncodeNickName ?? "");
        var share = song?.betterThanOtherUsersPercentage ?? 0;
        Set("beyond", share > 0
            ? StrRes.Format("301305", GlobalData.CurrentInstrumentName, ScoreRules.PercentBehind(share))
            : "");
        ShowShare("Hit", song?.pitchScore ?? 0);
        ShowShare("Rythem", song?.rhythmScore ?? 0);
        single.Require<StarController>("Stars").SetViewImmediate(ScoreRules.ScoreToStarLevel(score));
    }

    void ShowShare(string row, float share)
    {
        single[row].Require<Slider>().SetSilently(share);
        single[row].Require<Text>("Value").Value = $"{ScoreRules.Hundredths(share)}";
    }

    void Set(string name, string value) => single.Require<Text>(name).Value = value;

    void LogOpening(VeskLesson? data)
    {
        const string first = "歌曲分享在哪个歌曲";
        var funnels = TallyoInfo.GetInstance();
        var song = MapName.IsSongBookMap(Map)
            ? $"歌曲名-{(data as VeskSong)?.name}"
            : $"{app.playgroundManager.GetCourseData()?.order}-{data?.order}";
        funnels.AddTallyoInfo(TallyoKey.SongSharePanel, first, first, song);
        funnels.AddTallyoInfo(TallyoKey.SongSharePanel, first, "歌曲分享在哪个世界", World);
        funnels.AddTallyoInfo(TallyoKey.ClickSongShareBotton, "点击歌曲分享", "点击歌曲分享", song);
        funnels.SendTallyo(TallyoKey.SongSharePanel);
    }

    void LogShareClick()
    {
        var funnels = TallyoInfo.GetInstance();
        funnels.AddTallyoInfo(TallyoKey.ClickSongShareBotton, "点击歌曲分享", "点击歌曲分享world", World);
        funnels.SendTallyo(TallyoKey.ClickSongShareBotton);
        TallyoSender.Send_Click("ClickShareBtn");
    }
}
