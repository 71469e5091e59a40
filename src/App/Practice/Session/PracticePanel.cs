/*
 * Brings a song from the opened panel to its start and watches the devices while it runs. OnOpen
 * asks for the microphone permission, and RecordPermissionCallback then leaves the lesson, opens
 * the latency measurement or goes on to absStart, which after a short delay has PracticeManager
 * load the song. Update compares each frame with the one before and may pause the song, wait for a
 * microphone or reopen the whole panel. Pausing and resuming go through the manager's playToggle.
 */
using Vesk.App.Guidance;
using Vesk.App.Learning;

namespace Vesk.App.Practice;

/// <summary>The screen of a song: it sees to the microphone before the run begins, and counts the time spent on it.</summary>
public sealed class PracticePanel : Panel
{
    const float StartDelay = 0.1f;
    const int CoursesWithHelp = 3;

    /// <summary>Whoever was shown a box goes on with the song by a tap only, also when a microphone is found.</summary>
    bool waitsForTap;

    readonly SpeakerWatch speaker = new();
    bool isUnderWay;
    PracticeManager practiceManager = null!;
    Node helpBtnTf = null!;
    PlayedTime playedTime = null!;

    PlaygroundManager Playground => app.playgroundManager;

    bool IsOnPlayMap => Playground.MapName == MapName.PlayMap;

    /// <summary>
    /// Course indexes 0 to 2 pass the limit of 3, and 3 does not. Without map data the map is null,
    /// matches neither study map, and the button stays hidden.
    /// </summary>
    bool helpEnabled
    {
        get
        {
            var map = Playground.GetMapData()?.mapName;
            return !GlobalData.isCollectionPanel && Playground.CourseIndex < CoursesWithHelp
                && (map == MapName.StudyMap || map == MapName.UkuleleStudyMap);
        }
    }

    public override void OnOpen()
    {
        OnOpenLog();
        Logger.Log("practicePanel", DetectStr.GetDelectStr());
        PlatformCommunication.GetInstance().CheckPermission(Node.Name, RecordPermissionCallback, PermissionUtils.Microphone);
    }

    public override void OnClose()
    {
        // Has to come before CleanUp, which can set the state to Stopped: the log reads the state
        // to tell a performance left midway from a finished one.
        OnCloseLog();
        Logger.Log("practicePanel", $"score:{practiceManager.practiceState?.score}");
        practiceManager.CleanUp();
    }

    public override void OnFrozen()
    {
        // Until a mode is set, InitAndPlaySong has sent no page begin, so an end sent here would
        // have no partner. OnResume keeps the same rule.
        base.OnFrozen();
        if (practiceManager.ModelType != ModelType.None)
            SongReports.SendPageEnd(practiceManager.PageName);
    }

    public override void OnResume()
    {
        base.OnResume();
        if (practiceManager.ModelType != ModelType.None)
            SongReports.SendPageBegin(practiceManager.PageName);
        practiceManager.Buttons.CheckGiftBagShow();
        practiceManager.Filming.CheckRecordAgain();
    }

    public override void OnBoxOpened()
    {
        // AwaitMicrophone clears this just before it asks, so a box opened during the wait keeps
        // Continue from resuming the song.
        waitsForTap = true;

        // One that is still loading, or about to begin, waits by itself.
        if (practiceManager.state is not (E_States.Downloading or E_States.Initializing or E_States.Ending))
            practiceManager.playToggle.SetValue(false);
    }

    public void onChangeMode(bool isPerformance)
    {
        helpBtnTf.Active = isPerformance && helpEnabled;
        // SetModelType stores the new mode before it calls this, so the time is counted under the
        // new mode. IsPlaying is passed as a method, not as its present value, and can be asked
        // again later.
        playedTime.Count(practiceManager.practice?.id, $"{practiceManager.ModelType}", practiceManager.IsPlaying);
    }

    public void RecordPermissionCallback(string state)
    {
        // The answer comes by callback, and the panel may have been destroyed by then.
        if (IsDestroyed)
            return;
        var platform = PlatformCommunication.GetInstance();
        if (state != PermissionUtils.SUCCESS)
        {
            GetLatencyNoFinish();
        }
        else if (GlobalData.deviceDelays != 0)
        {
            // A stored delay other than 0 is handed to the platform and spares the measurement;
            // with 0 the platform decides whether one is needed.
            platform.SetLatency(GlobalData.deviceDelays);
            absStart();
        }
        else if (platform.checkIsNeedMeasureLatency())
        {
            // Nothing is loaded on this path: the song starts only when GetLatencyFinish is
            // called, while GetLatencyNoFinish leaves the lesson.
            app.canvasManager.PushPanel(VeskPanel.LatencyMeasurePanel);
        }
        else
        {
            absStart();
        }
    }

    public void GetLatencyFinish()
    {
        AppLog.Info("GetLatencyFinish");
        absStart();
    }

    public void GetLatencyNoFinish() => Playground.LeaveLesson();

    public void OnClickHelp()
    {
        TeacherHelp.NoteEntry(practiceManager.IsGuided ? "第一首歌曲导航" : "第一首歌曲普通");
        GuideManager.SetPracticeTeacher();
        practiceManager.playToggle.SetValue(false);
        practiceManager.Logs.SendActionLog("askForHelp");
        TallyoSender.Send_PracticeInfo(
            $"{SongLogs.ActionLog}-askForHelp-{practiceManager.ModelType}-{Playground.GetMapName()}");
        TeacherHelp.Show(Node);
    }

    protected override void OnCreate()
    {
        practiceManager = Node.Require<PracticeManager>();
        playedTime = Node.Add<PlayedTime>();
        helpBtnTf = Node["__helpBtn"];
    }

    protected override void OnStart()
    {
        base.OnStart();
        helpBtnTf.Active = helpEnabled;
    }

    // Whatever is wrong with the devices has to be mended before the song goes on.
    protected override void Update()
    {
        var wasUnderWay = isUnderWay;
        var isOn = practiceManager.playToggle.IsOn;
        isUnderWay = isOn && practiceManager.IsPlaying();
        // True on the first frame of play, and on each frame of a count-down while the toggle is
        // on. If the last frame was not under way and this one is, it is true; one frame later it
        // is false again.
        var begins = isUnderWay ? !wasUnderWay : isOn && practiceManager.IsCountDown();
        // A learner who only listens is not judged, so neither a missing microphone nor an unknown
        // speaker interrupts the song.
        var isJudged = !practiceManager.Guides.OnlyListens;
        if (isUnderWay && isJudged && !PeluAU.Engine.HasMicrophone)
            AwaitMicrophone();
        else if (begins && isJudged && SpeakerWatch.IsSpeakerUnknown && app.canvasManager.CheckTopPanel(panelTag))
            OpenAnew();
        else if (isUnderWay && speaker.MustPause(isJudged))
            practiceManager.playToggle.SetValue(false);
    }

    // Whoever practises comes back to the chosen loop, and whoever performs to the beginning.
    void OpenAnew()
    {
        // The guide is ended and the loop kept while this manager is still the live one; after
        // reopening, OnInitializing finds the kept place and returns to it instead of beginning
        // afresh.
        practiceManager.Guides.BreakOff();
        if (practiceManager.ModelType == ModelType.Practice)
            practiceManager.Place.Keep();
        // Read before the panel is reopened, then handed to whichever manager is live afterwards.
        var isFilmed = practiceManager.isScreenRecording;
        app.canvasManager.ReopenTopPanel();
        PracticeManager.GetInstance()?.Filming.isToBeFilmed = isFilmed;
    }

    // Without one every note would be missed.
    void AwaitMicrophone()
    {
        practiceManager.playToggle.SetValue(false);
        waitsForTap = false;
        // Giving up does nothing more, so the song stays paused until the learner taps play.
        SystemQuestion.AwaitMicrophone(found: Continue, givenUp: () => { });

        void Continue()
        {
            if (!IsDestroyed && !waitsForTap)
                practiceManager.playToggle.SetValue(true);
        }
    }

    void absStart() => After(StartDelay, DelayStart);

    void DelayStart()
    {
        practiceManager.Init();
        practiceManager.loadingImage.Init();
    }

    void OnOpenLog()
    {
        var song = practiceManager.practice;
        // The orders go in as stored, without the 1 that LevelId adds: course 0 and lesson 2 give
        // "0-2".
        var origin = IsOnPlayMap ? $"歌曲名{song?.name}" : $"{Playground.GetCourseData()?.order}-{song?.order}";
        ScoreFunnel.Begin(origin);
        if (practiceManager.Guides.IsFirstSongGuidePending)
            LogSender.Send_Navigation("PracticePlayModeFirstOpen");
    }

    // A performance that came to its end has reported its real score.
    void OnCloseLog()
    {
        if (practiceManager.ModelType == ModelType.Practice || practiceManager.state != E_States.Stopped)
            ScoreFunnel.Abandon();
    }
}
