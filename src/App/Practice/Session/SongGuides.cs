using System.Collections;
using Vesk.App.Guidance;
using Vesk.App.Learning;
using Vesk.App.Notation;

namespace Vesk.App.Practice;

/// <summary>Where the guides for beginners join the run. While one runs, the band waits for each note.</summary>
public sealed class SongGuides : SongPart
{
    const string TooLoudText = "301410";
    const float GuideRestartDelay = 0.1f;

    /// <summary>The note-by-note guide was started with its button.</summary>
    public bool haveGuide;

    bool hasNoInstrument;

    /// <summary>The learner has no instrument: the performance is played to its end, and nothing is judged.</summary>
    public bool OnlyListens => hasNoInstrument && Song.ModelType != ModelType.Practice;

    public bool IsFirstSong => app.playgroundManager.IsMatch(MapName.StudyMap, 0, 1);

    public bool IsFirstSongGuidePending => GuideManager.GetPractice() && IsFirstSong;

    public bool IsGuided => !OnlyListens && (haveGuide || IsFirstSongGuidePending);

    public Note_Node? FirstNote => Song.Score?.notes.FirstOrDefault(note => !note.isResets);

    GuideItem Runner => app.guideManager.GuideItem;

    GuideButton GuideButton => Node.Require<GuideButton>("Right/_Guide");

    /// <summary>Where a guided run begins again: past a long lead-in, but never past the measure before the first note.</summary>
    float GuideStartPosition => FirstNote is { } first
        ? Math.Clamp((float)(Song.Score!.OnsetSeconds(first) - Song.Score.NominalMeasureSeconds) / Song.songLengthInSeconds,
            0, NoteGuide.GetPracticeGuidePlayTime())
        : 0;

    /// <summary>The song is about to start for the first time.</summary>
    public void CheckGuide()
    {
        if (!GlobalData.IsGuitar && !GlobalData.IsUkulele)
            return;
        var guide = IsFirstSongGuidePending ? 1 : TechniqueGuides.Due(app.playgroundManager);
        if (guide != null)
            Runner.Songs.PracticePanelGuide(guide.Value, Song);
        else if (IsAndroidOverVolume())
            StartRoutine(WarnOfVolume());
    }

    public bool IsAndroidOverVolume() => AndroidAgent.AlertVolumeDialog();

    public void ShowHintOnAndriodOverVolume()
    {
        Song.playToggle.SetValue(false);
        MessageBox.Tell(TooLoudText).SetRightButtonAction(() => Song.playToggle.SetValue(true));
    }

    public void OnlyListen()
    {
        hasNoInstrument = true;
        app.guideManager.LiveItem?.TerminationGuide();
        Song.tablatureVC.DropOpenRequests();
        Song.PlayForGuide();
    }

    /// <summary>The guide button: the first song starts over, note by note.</summary>
    public void StartPracticeGuide()
    {
        OnGuideButtonClickTallyoLog();
        hasNoInstrument = false;
        GuideButton.StopGuideBtnAnim();
        Runner.Notes.QuitNoteGuide();
        Runner.guidanceTip.CancalFailAnim();
        Runner.guidanceTip.ResetNoteIndexChanged();
        Song.state = E_States.Pause;
        Song.StopOnFloor();
        Song.CountDown.ResetCountDown();
        Logger.Log("login", "暂停播放");
        After(GuideRestartDelay, DelayStartPracticeGuide);
        Song.Logs.SendActionLog("tutorial", "Preformace");
    }

    /// <summary>The guided song was left in the middle, for the tuner.</summary>
    public void Continue(int note)
    {
        haveGuide = true;
        Runner.Notes.PracticeNoteGuide(Song, note);
        Runner.Notes.PracticeGuidePause();
    }

    public void RestartNoteGuide()
    {
        Runner.StopPracticeNoteGuide();
        Runner.Notes.PracticeNoteGuide(Song);
        Runner.Notes.PracticeGuideActivate();
        Song.SliderFinishedDragging(GuideStartPosition);
        Song.tablatureVC.SetPracticeBGImageByLossScore(false);
    }

    public void OnToggled(bool isOn)
    {
        if (IsGuided && isOn)
            Runner.Notes.PracticeGuideActivate();
        else if (IsGuided)
            Runner.Notes.PracticeGuidePause();
    }

    public void OnSongOver() => GuideButton.StopGuideBtnAnim();

    /// <summary>The learner goes elsewhere; the first song's guide counts as done.</summary>
    public void Leave()
    {
        if (!IsGuided)
            return;
        haveGuide = false;
        GuideManager.SetPractice();
        app.guideManager.LiveItem?.TerminationGuide();
    }

    /// <summary>As <see cref="Leave"/>, but the guide's view stays if the guide of the Practice mode follows.</summary>
    public void LeaveForPractice()
    {
        if (!IsGuided)
            return;
        haveGuide = false;
        GuideManager.SetPractice();
        EndNoteGuide(isAnotherToFollow: GuideManager.IsPending(NavigationProgressDefine.practicemode1));
    }

    /// <summary>The song is about to open anew, with its guides.</summary>
    public void BreakOff()
    {
        if (IsGuided)
            EndNoteGuide(isAnotherToFollow: false);
    }

    public void LeaveForTuner()
    {
        if (IsGuided)
            EndNoteGuide(isAnotherToFollow: GuideManager.GetTuner());
    }

    public override void OnModeSwitched(bool isPerformance)
    {
        GuideButton.Node.Active = isPerformance && IsFirstSong;
        if (!isPerformance && GuideManager.IsPending(NavigationProgressDefine.practicemode1))
            Runner.Songs.PracticeModeGuide1(Song);
    }

    protected override void OnCreate() => Listen<RollHitGuideButtonMessage>(OnRollHit);

    static void OnGuideButtonClickTallyoLog()
    {
        if (!GuideFunnel.FirstMiss.IsPending)
            GuideFunnel.GuideButtonAfterMiss.Report();
        SongGuideFunnels.Begin("点击“新手教学”");
    }

    void DelayStartPracticeGuide()
    {
        RestartNoteGuide();
        haveGuide = true;
        Song.Filming.Offer();
        Song.tablatureVC.ResetRollsCount();
    }

    // A pause that came before the song's start would be forgotten.
    IEnumerator WarnOfVolume()
    {
        yield return Wait.Until(Song.IsPlaying);
        ShowHintOnAndriodOverVolume();
    }

    void EndNoteGuide(bool isAnotherToFollow)
    {
        if (isAnotherToFollow)
            Runner.StopPracticeNoteGuide();
        else
            Runner.TerminationGuide();
    }

    // Once the guide is done, a miss in the first song points to its button until a note is played perfectly.
    void OnRollHit(RollHitGuideButtonMessage message)
    {
        if (!GuideButton.Node.Active || !GlobalData.IsPrimary)
            return;
        var grade = message.hitRoll.noteScore.hitType;
        if (GuideButton.isGuideBtnAnimPlaying && grade == HitType.Perfect)
            GuideButton.StopGuideBtnAnim();
        else if (!GuideButton.isGuideBtnAnimPlaying && grade == HitType.Miss && !IsGuided)
            GuideButton.StartGuideBtnAnim();
    }
}
