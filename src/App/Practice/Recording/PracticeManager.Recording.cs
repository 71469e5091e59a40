using System.Collections;

namespace Vesk.App.Practice;

// Filming a performance: armed at the song's start, running from the first play, kept when the run ends by itself.
public sealed partial class PracticeManager
{
    const string RecordAgainKey = "isRecording";
    const float RecordAgainDelay = 0.001f;

    /// <summary>The learner chose to record, and the controls are out of the picture.</summary>
    public bool isScreenRecording;

    /// <summary>The recorder runs, though it may be paused.</summary>
    public bool isStartScreenRecording;

    /// <summary>The last film that was kept.</summary>
    public string videoUrl = "";

    // Run when play begins, with or without a count-down. The first two run once.
    Action? StartScreenRecordingCallback;
    Action? ResumeRecordCallback;
    Action? FlickRedPointCallback;

    bool isRerecording;
    bool isScreenEnd;
    float delayTime;

    static string screenRecordingMp3Path => Path.Combine(UConfig.DataFolder, "ScreenRecording.mp3");

    public void OnClickScreenRecordingBtn()
    {
        if (isInit && !isScreenRecording)
            StartScreenRecording();
    }

    public void OnClickStopScreenRecordingBtn() => StopScreenRecording();

    public void OnClickRerecordingBtn() => ExitScreenRecording(Rerecording);

    public void OnClickObjectOnPracticeModel() => ExitScreenRecording(() =>
    {
        AbandonScreenRecording();
        ChangeTeachVideoButtonState(ModelType);
    });

    public void GetScreenRecordingUrl(string url) => videoUrl = url;

    public void StartScreenRecording()
    {
        isScreenRecording = true;
        if (!isRerecording)
        {
            GetPermission();
            return;
        }

        // The song starts again too, or the film would begin in the middle of it.
        isRerecording = isStartScreenRecording = false;
        Record_Restart();
        StartRecord();
    }

    public void StopScreenRecording() => ExitScreenRecording(AbandonScreenRecording);

    public void Rerecording()
    {
        isRerecording = isStartScreenRecording;
        StartScreenRecording();
    }

    /// <summary>The panel that shares a recording leaves word in the settings when the learner wants another try.</summary>
    public void CheckRecordAgain()
    {
        if (StoredSettings.GetString(RecordAgainKey, "") != "true")
            return;
        StoredSettings.SetString(RecordAgainKey, "false");
        delayTime = RecordAgainDelay;
        StartScreenRecording();
    }

    /// <summary>A performance begins again, unfilmed.</summary>
    public void ResetGameObjectState() => AbandonScreenRecording();

    public void SetStartScreenRecordingAction(Action? action) => StartScreenRecordingCallback = action;

    public void SetResumeRecordAction(Action? action) => ResumeRecordCallback = action;

    public void SetFlickRedPointAction(Action? action) => FlickRedPointCallback = action;

    static void PauseRecord() => AndroidAgent.PauseRecord();

    static void Record_Restart() => AndroidAgent.RestartRecord();

    void InitScreenRecording()
    {
        FindRecordingViews();
        Listen<ToggleValueChangeMessage>(ToggleValueChange);
        Listen<RollHitMessage>(_ => SetPastFirstNote(true));
        Listen<ReturnFormScreenRecordingPanelMessage>(_ => ReturnFormScreenRecordingPanel());
    }

    void GetPermission()
    {
        // The song must not run on, and fail, behind the question.
        playToggle.SetValue(false);
        PlatformCommunication.GetInstance().CheckPermission(Node.Name, CameraPermissinCallback, PermissionUtils.RecordingCamera);
    }

    void CameraPermissinCallback(string answer)
    {
        if (IsDestroyed)
            return;
        if (answer != PermissionUtils.SUCCESS)
        {
            app.canvasManager.SwitchToCoursePanel();
            return;
        }
        Record_StartPreView(screenRecordingMp3Path);
    }

    void StartRecord()
    {
        videoUrl = "";
        SetStartScreenRecordingAction(Record_StartRecord);
        SetResumeRecordAction(null);
        SetFlickRedPointAction(() => RestartRoutine(FlickRedPoint()));
        StartRoutine(DelayToSetValue());
        HideSomeObject(isShow: false);
        ShowRecordingTime(0);
    }

    IEnumerator DelayToSetValue()
    {
        if (delayTime > 0)
            yield return Wait.Seconds(delayTime);
        SeekNow(StartTime);
        tablatureVC.ResetRollsCount();
        playToggle.SetValue(false);
        delayTime = 0;
    }

    void Record_StartPreView(string path)
    {
        AndroidAgent.StartPreview(path);
        StartRecord();
    }

    void Record_StopRecord(bool isOutPath)
    {
        AndroidAgent.StopRecorder(isOutPath);
        isStartScreenRecording = false;
    }

    void Record_StartRecord()
    {
        AppLog.Info("第一次开始录制");
        rerecordingBtn.Active = isStartScreenRecording = true;
        AndroidAgent.StartRecord();
    }

    void Record_ResumeRecord()
    {
        AppLog.Info("暂停之后继续录制");
        AndroidAgent.ResumeRecord();
    }

    void RunRecordingHooks()
    {
        var (start, resume) = (StartScreenRecordingCallback, ResumeRecordCallback);
        StartScreenRecordingCallback = ResumeRecordCallback = null;
        start?.Invoke();
        resume?.Invoke();
        FlickRedPointCallback?.Invoke();
    }

    void ToggleValueChange(ToggleValueChangeMessage message)
    {
        OfferRecording();
        if (!message.isValue)
            StopRedPoint();
        if (!isStartScreenRecording)
            return;
        if (message.isValue)
            SetResumeRecordAction(Record_ResumeRecord);
        else
            PauseRecord();
    }

    void ExitScreenRecording(Action action)
    {
        playToggle.SetValue(false);
        MessageBox.Confirm("400201", action);
    }

    void AbandonScreenRecording()
    {
        isScreenRecording = isScreenEnd = false;
        EndScreenRecording();
    }

    void KeepScreenRecording()
    {
        isScreenEnd = true;
        if (isStartScreenRecording)
            EndScreenRecording();
    }

    void EndScreenRecording()
    {
        Record_StopRecord(isScreenEnd);
        StartScreenRecordingCallback = ResumeRecordCallback = FlickRedPointCallback = null;
        StopRedPoint();
        HideSomeObject(isShow: true);
    }

    void ReturnFormScreenRecordingPanel()
    {
        HideSomeObject(isShow: true);
        StopRedPoint();
    }
}
