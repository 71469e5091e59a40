namespace Vesk.App.Practice;

// Play, pause, seeks, the loop and the speed. A "position" is a share of the song, a "time" its seconds.
public sealed partial class PracticeManager
{
    /// <summary>How many pauses of the app's own making are open.</summary>
    public int pauseCount;

    E_States originState;

    public float StartTime => ModelType == ModelType.Practice ? startTimeForPracticeModel : 0;

    public void ToggleOn()
    {
        if (state is E_States.Initializing or E_States.Stopped)
            RequestSeek(StartTime);
        else if (state != E_States.Playing)
            CountDown.Enter();
    }

    public void ToggleOff()
    {
        if (state is E_States.Pause or E_States.Stopped)
            return;
        StopOnFloor();
        state = state == E_States.Ending ? E_States.Stopped : E_States.Pause;
    }

    /// <summary>Pauses without the learner's doing, until as many calls of <see cref="PlayAudio"/> have come.</summary>
    public void PauseAudio()
    {
        if (pauseCount++ == 0)
            originState = state;
        if (state != E_States.Playing)
            return;
        StopOnFloor();
        state = E_States.Pause;
    }

    public void PlayAudio()
    {
        if (pauseCount == 0 || --pauseCount > 0)
            return;
        state = originState;
        if (state == E_States.CountDown)
            CountDown.Enter();
        else if (state == E_States.Playing)
            PlayOnFloor();
    }

    public void PlayOnFloor() => PeluAU.Play();

    public void StopOnFloor()
    {
        PeluAU.Stop();
        if (state == E_States.Ending)
            Sound.EndMicrophoneRecording();
    }

    /// <summary>Plays from a position at once; while practising, 0 is the start of the loop.</summary>
    public void SliderFinishedDragging(float position) => SeekNow(TimeAt(position));

    /// <summary>Shows a position at once, and plays from it after the count-down.</summary>
    public void SliderDragEnd(float position)
    {
        playToggle.SetValue(true);
        seekToTime = TimeAt(position);
        lyricManager.SeekLyricEnd(seekToTime);
        ShowJump();
        CountDown.SetCountDownCallback(OnSeeking);
        CountDown.Enter();
    }

    public void PlayOnStartTime() => SeekNow(startTimeForPracticeModel);

    /// <summary>The next play begins at the start of the loop, whose words are shown at once.</summary>
    public void PracticeDragToSeekTimeOnPause()
    {
        lyricManager.SeekLyricEnd(startTimeForPracticeModel);
        state = E_States.Stopped;
    }

    public void SeekNow(float time)
    {
        seekToTime = time;
        OnSeeking();
    }

    /// <summary>The loop begins half a measure before its handle, so that the first note can be seen coming.</summary>
    public void SetStartTimeForPracticeModel(float position)
    {
        var leadIn = tablatureVC.measureValueInMusicWidth / 2;
        startTimeForPracticeModel = Math.Max(0, songLengthInSeconds * (position - leadIn));
        tablatureVC.SetStartPosX(songLengthInSeconds * position);
        SetLoop();
    }

    public void SetEndTimeForPracticeModel(float position)
    {
        endTimeForPracticeModel = songLengthInSeconds * position;
        tablatureVC.SetEndPosX(endTimeForPracticeModel);
        SetLoop();
    }

    /// <summary>Lets the band wait at that time while the engine goes on judging.</summary>
    public void PauseForGuide(float time)
    {
        if (state == E_States.Empty)
            return;
        PeluAU.SeekPlay(time);
        PeluAU.PlayOffRecordOn();
        ShowPosition(time);
        state = E_States.Empty;
    }

    public void PlayForGuide()
    {
        if (state != E_States.Empty)
            return;
        PlayOnFloor();
        state = E_States.Playing;
    }

    public void AdjustSpeed(float speed)
    {
        PeluAU.SetRatio(speed);
        vriableSpeed = speed;
        tablatureVC.CalculatePrecisionWidth(speed);
    }

    protected override void OnPause(bool paused)
    {
        if (paused)
            PauseAudio();
        else
            PlayAudio();
    }

    void SetLoop() => PeluAU.SetLoop(IsWholeSong ? null : (startTimeForPracticeModel, endTimeForPracticeModel, false));

    float TimeAt(float position) => position == 0 ? StartTime : songLengthInSeconds * position;

    void RequestSeek(float time)
    {
        seekToTime = time;
        state = E_States.Seeking;
    }

    void OnSeeking()
    {
        // This seek overtakes one that still waits for its count-down.
        CountDown.ResetCountDown();
        CountDown.SetCountDownCallback(null);
        SeekToTime(seekToTime);
        ShowJump();
        playToggle.SetValue(true);
    }

    void SeekToTime(float time)
    {
        if (time == 0)
            BeginPass();
        PeluAU.SeekPlay(time);
        if (time == 0)
            lyricManager.ResetLyric();
        else if (time == startTimeForPracticeModel)
            lyricManager.SeekLyricEnd(time);
        state = E_States.Playing;
    }

    /// <param name="goesOn">The song was left for a moment in the middle of this pass.</param>
    public void BeginPass(bool goesOn = false)
    {
        HasBrokenOff = false;
        if (ModelType == ModelType.Practice)
        {
            Logs.SendInPerformanceModeLog(isBegin: false);
            Logs.SendInPracticeModeLog(isBegin: true);
            return;
        }

        Tallyo.StartLevel(LevelId);
        Logs.SendInPracticeModeLog(isBegin: false);
        Logs.SendInPerformanceModeLog(isBegin: true);
        if (goesOn)
            Sound.ResumeMicrophoneRecording();
        else
            Sound.StartMicrophoneRecording();
        Filming.OnSongBegins();
    }

    void ShowJump()
    {
        chordC.Clear();
        ShowPosition(seekToTime);
    }
}
