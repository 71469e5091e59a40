using System.Collections;

namespace Vesk.App.Practice;

/// <summary>
/// Films a performance: armed at the song's start, running from the first play, kept when the run ends by itself.
/// </summary>
public sealed class SongFilming : SongPart
{
    /// <summary>The stored setting that says "true" when the learner has asked for another film of the song.</summary>
    public const string RecordAgainKey = "isRecording";

    const string FilmWillBeLostText = "400201";
    const float RecordAgainDelay = 0.001f;

    /// <summary>The learner chose to record, and the controls are out of the picture.</summary>
    public bool isScreenRecording;

    /// <summary>The song opens anew with the camera on; filming begins once it is there.</summary>
    public bool isToBeFilmed;

    /// <summary>The recorder runs, though it may be paused.</summary>
    public bool isStartScreenRecording;

    // Run when play begins, with or without a count-down. The first two run once.
    Action? StartScreenRecordingCallback;
    Action? ResumeRecordCallback;
    Action? FlickRedPointCallback;

    bool isRerecording;
    bool isScreenEnd;
    float delayTime;

    FilmingView View => field ??= Node.Require<FilmingView>();

    static string screenRecordingMp3Path => Path.Combine(UConfig.DataFolder, "ScreenRecording.mp3");

    public void OnClickScreenRecordingBtn()
    {
        if (Song.isInit && !isScreenRecording)
            StartScreenRecording();
    }

    public void OnClickStopScreenRecordingBtn() => StopScreenRecording();

    public void OnClickRerecordingBtn() => ExitScreenRecording(Rerecording);

    public void OnClickObjectOnPracticeModel() => StopScreenRecording();

    public void StartScreenRecording()
    {
        if (!isRerecording && !ScreenRecorder.HasRoomForSong)
        {
            Song.playToggle.SetValue(false);
            MessageBox.Tell(ScreenRecorder.DiskFullText);
            return;
        }

        isScreenRecording = true;
        if (!isRerecording)
        {
            GetPermission();
            return;
        }

        // The song starts again too, or the film would begin in the middle of it.
        isRerecording = isStartScreenRecording = false;
        AndroidAgent.RestartRecord();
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
        RecordAgain();
    }

    public void OnLoaded()
    {
        if (isToBeFilmed)
            RecordAgain();
        isToBeFilmed = false;
    }

    public void Offer() => View.Offer();

    /// <summary>A performance begins again, unfilmed.</summary>
    public void ResetGameObjectState() => AbandonScreenRecording();

    public void SetStartScreenRecordingAction(Action? action) => StartScreenRecordingCallback = action;

    public void SetResumeRecordAction(Action? action) => ResumeRecordCallback = action;

    public void SetFlickRedPointAction(Action? action) => FlickRedPointCallback = action;

    /// <summary>The run has ended by itself.</summary>
    public void KeepScreenRecording()
    {
        isScreenEnd = true;
        Song.film = isStartScreenRecording ? PlayRecordValue.Of(app.playgroundManager.GetLessonData()) : null;
        if (isStartScreenRecording)
            EndScreenRecording();
    }

    public void OnSongBegins() => View.SetPastFirstNote(false);

    /// <summary>The song goes on, after a count-down or at once.</summary>
    public void OnPlayBegins()
    {
        var start = StartScreenRecordingCallback;
        var resume = ResumeRecordCallback;
        StartScreenRecordingCallback = ResumeRecordCallback = null;
        start?.Invoke();
        resume?.Invoke();
        FlickRedPointCallback?.Invoke();
    }

    protected override void OnCreate()
    {
        Listen<ToggleValueChangeMessage>(ToggleValueChange);
        Listen<ReturnFormScreenRecordingPanelMessage>(_ => ReturnFormScreenRecordingPanel());
    }

    void RecordAgain()
    {
        delayTime = RecordAgainDelay;
        StartScreenRecording();
    }

    void GetPermission()
    {
        // The song must not run on, and fail, behind the question.
        Song.playToggle.SetValue(false);
        PlatformCommunication.GetInstance().CheckPermission(Node.Name, CameraPermissinCallback, PermissionUtils.RecordingCamera);
    }

    void CameraPermissinCallback(string answer)
    {
        if (IsDestroyed)
            return;
        if (answer != PermissionUtils.SUCCESS)
        {
            app.playgroundManager.LeaveLesson();
            return;
        }
        AndroidAgent.StartPreview(screenRecordingMp3Path);
        StartRecord();
    }

    void StartRecord()
    {
        Song.film = null;
        SetStartScreenRecordingAction(Record_StartRecord);
        SetResumeRecordAction(null);
        SetFlickRedPointAction(View.FlickRedPoint);
        StartRoutine(DelayToSetValue());
        View.HideSomeObject(isShow: false);
    }

    IEnumerator DelayToSetValue()
    {
        if (delayTime > 0)
            yield return Wait.Seconds(delayTime);
        Song.SliderFinishedDragging(0);
        Song.tablatureVC.ResetRollsCount();
        Song.playToggle.SetValue(false);
        delayTime = 0;
    }

    void Record_StartRecord()
    {
        AppLog.Info("第一次开始录制");
        isStartScreenRecording = true;
        View.OfferAgain();
        AndroidAgent.StartRecord();
    }

    void Record_ResumeRecord()
    {
        AppLog.Info("暂停之后继续录制");
        AndroidAgent.ResumeRecord();
    }

    void ToggleValueChange(ToggleValueChangeMessage message)
    {
        if (!isStartScreenRecording)
            return;
        if (message.isValue)
            SetResumeRecordAction(Record_ResumeRecord);
        else
            AndroidAgent.PauseRecord();
    }

    void ExitScreenRecording(Action action)
    {
        Song.playToggle.SetValue(false);
        MessageBox.Confirm(FilmWillBeLostText, action);
    }

    void AbandonScreenRecording()
    {
        isScreenRecording = isScreenEnd = false;
        EndScreenRecording();
    }

    void EndScreenRecording()
    {
        AndroidAgent.StopRecorder(isScreenEnd);
        isStartScreenRecording = false;
        StartScreenRecordingCallback = ResumeRecordCallback = FlickRedPointCallback = null;
        ReturnFormScreenRecordingPanel();
    }

    void ReturnFormScreenRecordingPanel()
    {
        View.StopRedPoint();
        View.HideSomeObject(isShow: true);
    }
}
