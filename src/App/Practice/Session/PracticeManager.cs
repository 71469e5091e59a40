namespace Vesk.App.Practice;

/// <summary>Runs one song on the practice panel: everything on the screen moves by the engine's clock.</summary>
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

    /// <summary>The song on the screen; null when the current lesson was no song.</summary>
    public VeskPractice? practice { get; private set; }

    public PracticeState? practiceState => Playground.GetLessonState() as PracticeState;

    PlaygroundManager Playground => app.playgroundManager;

    public static PracticeManager? GetInstance() => Stage.Current.Live<PracticeManager>();

    public static PracticeManager? getInstance() => GetInstance();

    /// <summary>Minutes and seconds; whole hours are dropped.</summary>
    public static string CountTime(float seconds) => $"{(int)seconds / 60 % 60:D2}:{(int)seconds % 60:D2}";

    public float GetReferenceTime() => PeluAU.GetElapsedFrames();

    public bool IsPlaying() => state is E_States.Playing or E_States.Empty;

    public bool IsCountDown() => state == E_States.CountDown;

    public void GameOver() => state = E_States.Ending;

    public void InitAndPlaySong()
    {
        tablatureVC.OnAudioReady(songLengthInSeconds);
        isInit = true;
        PeluAU.Engine.Listening = true;
        SetModelType(ModelType.Performance);
        ShowNoteNameMarks();
        SendPageBegin(PageName);
    }

    /// <summary>The back key.</summary>
    public void ReturnBack()
    {
        TallyoSender.Send_Click($"{ClickContext}-返回");
        SendPageEnd(PageName);
        SendActionLog("exit");
        LeaveGuide();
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

    public void CleanUp()
    {
        Playground.Abandoned -= Playground.LeaveLesson;
        playToggle.SetValue(true);
        ForgetLessonFiles();
        StopRoutine(nameof(SetName));
        tablatureVC.Clear();
        chordC.Clear();
        practiceProccessSliderC.ClearThumbnailItem();
        stringRow?.Destroy();
        if (!isInit)
            return;
        isInit = false;
        SendInPracticeModeLog(isBegin: false);
        SendInPerformanceModeLog(isBegin: false);
        EndMicrophoneRecording();
        ShowProgress(0);
        pauseCount = 0;
        state = E_States.Stopped;
    }

    public void LatencyMeasureFinish() => practicePanel.GetLatencyFinish();

    public void LatencyMeasureNoFinish() => practicePanel.GetLatencyNoFinish();

    protected override void OnCreate()
    {
        practice = Playground.GetLessonData() as VeskPractice;
        guidesVideo = practice?.guidesVideo ?? [];
        FindViews();
        InitTeachVideoButton();
        Listen<RollHitGuideButtonMessage>(message => OnRollHit(message.hitRoll.noteScore.hitType));
        InitScreenRecording();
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
            case E_States.CountDown when isCountDownFirst:
                CountDown();
                break;
        }
    }

    void OnInitializing()
    {
        if (app.canvasManager.CheckTopPanel(VeskPanel.PracticePanel))
        {
            ToggleOn();
            CheckGuide();
        }
        if (IsFirstSong)
            OnInitializingTallyoLog();
    }

    void OnPlaying()
    {
        playTime = GetReferenceTime();
        ShowPosition(playTime);
        ShowGuideVideoButton();
        if (ModelType == ModelType.Practice && playTime >= endTimeForPracticeModel)
            state = E_States.Ending;
        if (isScreenRecording)
            ShowRecordingTime(playTime);
    }

    void OnEnding()
    {
        StopGuideBtnAnim();
        if (ModelType != ModelType.Practice)
        {
            EndPerformance();
        }
        else if (startTimeForPracticeModel == 0 && endTimeForPracticeModel == songLengthInSeconds)
        {
            StopOnFloor();
            state = E_States.Stopped;
            repeatTime++;
        }
        else
        {
            RequestSeek(startTimeForPracticeModel);
            return;
        }

        KeepScreenRecording();
        playToggle.ShowScorePanel();
        tablatureVC.ClearNoteResult();
    }

    void EndPerformance()
    {
        playToggle.SetValue(false);

        // A toggle that was off already has told nobody.
        ToggleOff();
        SendInPerformanceModeLog(isBegin: false);
    }

    void ShowPosition(float time)
    {
        ShowProgress(time / songLengthInSeconds);
        tablatureVC.MoveScore(time, time == startTimeForPracticeModel);
    }

    void ShowProgress(float share)
    {
        performProccessSlider.Value = share;
        practiceProccessSliderC.UpdateValue(share);
    }
}
