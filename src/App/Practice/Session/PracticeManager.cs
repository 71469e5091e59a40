using Vesk.App.Guidance;
using Vesk.App.Learning;
using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>
/// Runs one song on the practice panel: everything on the screen moves by the engine's clock. What has a task of its own is a
/// <see cref="SongPart"/> beside it.
/// </summary>
public sealed partial class PracticeManager : VeskElement
{
    public E_States state = E_States.Stopped;

    /// <summary>Score and track are ready and the first mode is set.</summary>
    public bool isInit;

    // Seconds of the track at its normal speed.
    public float songLengthInSeconds;
    public float playTime;
    public float seekToTime;
    public float startTimeForPracticeModel;
    public float endTimeForPracticeModel;

    public float vriableSpeed = 1;

    /// <summary>The last performance ended early, since too many notes went wrong.</summary>
    public bool HasBrokenOff { get; private set; }

    /// <summary>The song on the screen; null when the current lesson was no song.</summary>
    public VeskPractice? practice { get; private set; }

    public PracticeState? practiceState => Playground.GetLessonState() as PracticeState;

    /// <summary>Null until it is loaded.</summary>
    public MusicXML? Score => tablatureVC.musicData;

    public ModelType ModelType { get; private set; } = ModelType.None;

    /// <summary>The current mode as the analytics name its page.</summary>
    public string PageName => PageOf(ModelType);

    /// <summary>Course and lesson as the learner counts them.</summary>
    public string LevelId => $"{Playground.GetCourseData()?.order + 1}_{practice?.order + 1}";

    PlaygroundManager Playground => app.playgroundManager;

    /// <summary>The loop's handles stand at the ends of the song.</summary>
    bool IsWholeSong => startTimeForPracticeModel == 0 && endTimeForPracticeModel == songLengthInSeconds;

    public static PracticeManager? GetInstance() => Stage.Current.Live<PracticeManager>();

    public static PracticeManager? getInstance() => GetInstance();

    public static string PageOf(ModelType mode) => mode == ModelType.Practice ? "歌曲练习模式" : "歌曲表演模式";

    /// <summary>Minutes and seconds; whole hours are dropped.</summary>
    public static string CountTime(float seconds) => $"{TimeSpan.FromSeconds(seconds):mm\\:ss}";

    public float GetReferenceTime() => PeluAU.GetElapsedFrames();

    public bool IsPlaying() => state is E_States.Playing or E_States.Empty;

    public bool IsCountDown() => state == E_States.CountDown;

    /// <summary>The song is over: the next frame ends the run.</summary>
    public void GameOver() => state = E_States.Ending;

    /// <summary>Loads the lesson's song, which then plays by itself.</summary>
    public void Init()
    {
        if (practice == null)
            return;
        Logger.Log("video", $"video:{practice.video}");
        state = E_States.Downloading;
        Logs.SendLoadingLog();
        Loader.Load(practice);
    }

    public void InitAndPlaySong()
    {
        tablatureVC.OnAudioReady(songLengthInSeconds);
        isInit = true;
        PeluAU.Engine.Listening = true;
        SetModelType(Place.Mode);
        SongReports.SendPageBegin(PageName);
    }

    /// <summary>Every <see cref="SongPart"/> follows.</summary>
    public void SetModelType(ModelType mode)
    {
        ModelType = mode;
        var isPerformance = mode == ModelType.Performance;
        if (isPerformance)
            AdjustSpeed(1);
        practiceProccessSliderC.OnPracticeModel();
        chordC.Clear();
        tablatureVC.InitPracticeScoreRtf(isPerformance);
        tablatureVC.SetPracticeBGImageByLossScore(false);
        playToggle.OnSwitchModel(isPerformance);
        practicePanel.onChangeMode(isPerformance);
        lyricManager.SetLyricModel(mode);
        foreach (var part in parts)
            part.OnModeSwitched(isPerformance);
    }

    /// <summary>The back button.</summary>
    public void ReturnBack()
    {
        TallyoSender.Send_Click($"{SongLogs.ClickContext}-返回");
        SongReports.SendPageEnd(PageName);
        Logs.SendActionLog("exit");
        Guides.Leave();
        loadingImage.OnClickBackBtn();
        if (guidesVideo.Count == 0 || Playground.IsOutsideCourses)
        {
            Playground.LeaveLesson();
            return;
        }

        // The board marks the guide videos that were watched; without the server it opens as it was.
        Playground.Abandoned -= Playground.LeaveLesson;
        Playground.Abandoned += Playground.LeaveLesson;
        Playground.LoadCourse(Playground.CourseIndex, null);
    }

    /// <summary>The panel closes.</summary>
    public void CleanUp()
    {
        Playground.Abandoned -= Playground.LeaveLesson;
        if (Place.IsKept)
            Sound.SuspendMicrophoneRecording();
        playToggle.SetValue(true);
        Loader.Unload();
        tablatureVC.Clear();
        if (!isInit)
            return;
        isInit = false;
        Logs.SendInPracticeModeLog(isBegin: false);
        Logs.SendInPerformanceModeLog(isBegin: false);
        Sound.EndMicrophoneRecording();
        state = E_States.Stopped;
    }

    protected override void OnCreate()
    {
        practice = Playground.GetLessonData() as VeskPractice;
        loadingImage.PracticeManager = this;
    }

    protected override void Update()
    {
        switch (state)
        {
            case E_States.Downloading:
                OnDownloading();
                break;
            case E_States.Initializing:
                OnInitializing();
                break;
            case E_States.Playing:
                OnPlaying();
                break;
            case E_States.Seeking:
                OnSeeking();
                break;
            case E_States.Ending:
                OnEnding();
                break;
            case E_States.CountDown:
                CountDown.Decide();
                break;
        }
    }

    void OnDownloading()
    {
        loadingImage.SetPercent(Loader.Progress);
        if (Loader.IsReady && !isInit)
            InitAndPlaySong();
        loadingImage.CheckReady();
        if (!isInit || loadingImage.Node.Active)
            return;
        Logs.CloseLoadingLog();
        state = E_States.Initializing;
    }

    void OnInitializing()
    {
        if (app.canvasManager.CheckTopPanel(VeskPanel.PracticePanel) && !MessageBox.Instance.IsShow)
            Begin();
        if (Guides.IsFirstSong)
            TeacherHelp.BeginFunnels("第一首歌曲普通");
    }

    void Begin()
    {
        if (Place.IsKept)
        {
            Place.Return();
            return;
        }
        ToggleOn();
        Guides.CheckGuide();
        Filming.OnLoaded();
    }

    void OnPlaying()
    {
        playTime = GetReferenceTime();
        ShowPosition(playTime);
    }

    void OnEnding()
    {
        Guides.OnSongOver();
        if (ModelType != ModelType.Practice)
        {
            EndPerformance();
        }
        else if (IsWholeSong)
        {
            StopOnFloor();
            state = E_States.Stopped;
            Logs.CountPass();
        }
        else
        {
            RequestSeek(startTimeForPracticeModel);
            return;
        }

        Filming.KeepScreenRecording();
        playToggle.ShowScorePanel();
        tablatureVC.ClearNoteResult();
    }

    void EndPerformance()
    {
        playToggle.SetValue(false);

        // A toggle that was off already has told nobody.
        ToggleOff();
        Logs.SendInPerformanceModeLog(isBegin: false);
    }

    void ShowPosition(float time)
    {
        performProccessSlider.Value = time / songLengthInSeconds;
        practiceProccessSliderC.UpdateValue(time / songLengthInSeconds);
        tablatureVC.MoveScore(time, time == startTimeForPracticeModel);
    }
}
