/*
 * Ties the guide item to the song's run. A run is guided while haveGuide is set or the first
 * song's guide is pending, and the methods that tell the guide of a toggle or of leaving do
 * nothing otherwise. StartPracticeGuide clears up and, after a short delay, restarts the song
 * under the guide through RestartNoteGuide. Misses reported to OnRollHit make the guide key blink,
 * and the sequence field tells whether it does.
 */
namespace Vesk.App.Practice;

// Where the guides for beginners join the run.
public sealed partial class PracticeManager
{
    const float GuideRestartDelay = 0.1f;
    const float animFrame = 1f / 30;
    const float GuideLineSwing = 13;

    /// <summary>The note-by-note guide was started with its key.</summary>
    public bool haveGuide;

    public List<Json_LessonGuidesVideo> guidesVideo = [];
    public string currVideoId = "";

    Sequence? guideBtnLineSequence;
    Sequence? guideBtnBackgroundSequence;

    /// <summary>
    /// Rests on StopGuideBtnAnim setting the field to null, as a killed sequence left there would
    /// still count as playing.
    /// </summary>
    public bool isGuideBtnAnimPlaying => guideBtnLineSequence != null;

    public bool IsFirstSong => Playground.IsMatch(MapName.StudyMap, 0, 1);

    public bool IsFirstSongGuidePending => GuideManager.GetPractice() && IsFirstSong;

    /// <summary>The band waits for each note.</summary>
    public bool IsGuided => haveGuide || IsFirstSongGuidePending;

    /// <summary>
    /// Passes over notes marked isResets, and is null without a score or without any other note.
    /// </summary>
    public Note_Node? FirstNote => Score?.notes.FirstOrDefault(note => !note.isResets);

    GuideItem Guide => app.guideManager.GuideItem;

    /// <summary>Where a guided run begins again: past a long lead-in, but never past the measure before the first note.</summary>
    float GuideStartPosition => FirstNote is { } first
        ? Math.Clamp((float)(Score!.OnsetSeconds(first) - Score.NominalMeasureSeconds) / songLengthInSeconds,
            0, GuideItem.GetPracticeGuidePlayTime())
        : 0;

    /// <summary>The guide key: the first song starts over, note by note.</summary>
    public void StartPracticeGuide()
    {
        OnGuideButtonClickTallyoLog();
        StopGuideBtnAnim();
        Guide.QuitNoteGuide();
        Guide.guidanceTip.CancalFailAnim();
        Guide.guidanceTip.ResetNoteIndexChanged();
        // The old guide, the sound and the count-down all have to be at rest before the delayed
        // restart, or a count-down could set the song playing in between.
        state = E_States.Pause;
        StopOnFloor();
        ResetCountDown();
        Logger.Log("login", "暂停播放");
        After(GuideRestartDelay, DelayStartPracticeGuide);
        SendActionLog("tutorial", "Preformace");
    }

    /// <summary>Whether a guide video covers that time; it becomes the current one.</summary>
    public bool CheckCurrPlayTime(float time)
    {
        if (guidesVideo.Count == 0 || GuideManager.IsPending(NavigationProgressDefine.practicemode1))
            return false;
        foreach (var clip in guidesVideo)
        {
            // Both ends count as covered, and where clips overlap the first in the list wins. When
            // none fits, currVideoId keeps its last value.
            if (time < clip.startAt || time > clip.endAt)
                continue;
            currVideoId = clip.video;
            return true;
        }
        return false;
    }

    public void StopGuideBtnAnim()
    {
        guideBtnLineSequence?.Kill();
        guideBtnBackgroundSequence?.Kill();
        guideBtnLineSequence = guideBtnBackgroundSequence = null;
        // The kill may leave the background half faded, so it is made opaque again.
        var background = guideBtn.Require<Image>("Background");
        background.Color = background.Color.WithAlpha(1);
        guideBtn["LineMask"].Active = false;
    }

    /// <summary>The learner goes elsewhere; the first song's guide counts as done.</summary>
    internal void LeaveGuide()
    {
        if (!IsGuided)
            return;
        // Both conditions behind IsGuided are dealt with here, the key's flag and the first song's
        // pending guide; clearing one alone could leave the run guided.
        haveGuide = false;
        GuideManager.SetPractice();
        app.guideManager.LiveItem?.TerminationGuide();
    }

    /// <summary>As <see cref="LeaveGuide"/>, but the guide's view stays if the guide of the Practice mode follows.</summary>
    internal void LeaveGuideForPractice()
    {
        if (!IsGuided)
            return;
        haveGuide = false;
        GuideManager.SetPractice();
        // The pending guide of the Practice mode decides whether the view is merely stopped or
        // ended for good.
        EndNoteGuide(isAnotherToFollow: GuideManager.IsPending(NavigationProgressDefine.practicemode1));
    }

    /// <summary>
    /// Unlike the two methods above, this sets neither haveGuide nor the practice guide's progress,
    /// so a trip to the tuner does not itself mark the guide as done.
    /// </summary>
    internal void LeaveGuideForTuner()
    {
        if (IsGuided)
            EndNoteGuide(isAnotherToFollow: GuideManager.GetTuner());
    }

    internal void TellGuideOfToggle(bool isOn)
    {
        if (IsGuided && isOn)
            Guide.PracticeGuideActivate();
        else if (IsGuided)
            Guide.PracticeGuidePause();
    }

    internal void RestartNoteGuide()
    {
        // The old note guide is stopped before a new one is set up and activated, and only then
        // does the song move.
        Guide.StopPracticeNoteGuide();
        Guide.PracticeNoteGuide(this);
        Guide.PracticeGuideActivate();
        // The position is a share of the song, not seconds. With the first note at 6 s, a measure
        // of 2 s and a song of 100 s it is (6 - 2) / 100 = 0.04, unless GetPracticeGuidePlayTime()
        // is lower; a note within the first measure gives 0.
        SliderFinishedDragging(GuideStartPosition);
        tablatureVC.SetPracticeBGImageByLossScore(false);
    }

    static void OnGuideButtonClickTallyoLog()
    {
        // The key is counted as a follow-up only once a first miss has been reported, which
        // StartGuideBtnAnim does.
        if (!GuideFunnel.FirstMiss.IsPending)
            GuideFunnel.GuideKeyAfterMiss.Report();
        SongGuideFunnels.Begin("点击“新手教学”");
    }

    void EndNoteGuide(bool isAnotherToFollow)
    {
        if (isAnotherToFollow)
            Guide.StopPracticeNoteGuide();
        else
            Guide.TerminationGuide();
    }

    void DelayStartPracticeGuide()
    {
        RestartNoteGuide();
        // From here on IsGuided holds even if the first song's guide is no longer pending, so a
        // replay restarts the guide as well.
        haveGuide = true;
        OfferRecording();
        tablatureVC.ResetRollsCount();
    }

    void CheckGuide()
    {
        if (!GlobalData.IsGuitar && !GlobalData.IsUkulele)
            return;
        // The first song's guide, number 1, goes before any technique guide. The volume warning
        // comes only when no guide is due, so that the two don't cover each other.
        var guide = IsFirstSongGuidePending ? 1 : TechniqueGuides.Due(Playground);
        if (guide != null)
            Guide.PracticePanelGuide(guide.Value, this);
        else if (IsAndroidOverVolume())
            ShowHintOnAndriodOverVolume();
    }

    void CheckPracticeModeGuide()
    {
        if (GuideManager.IsPending(NavigationProgressDefine.practicemode1))
            Guide.PracticeModeGuide1(this);
    }

    void ShowGuideVideoButton()
    {
        // The check also sets currVideoId, so it has to run before Show uses it.
        if (!CheckCurrPlayTime(playTime))
            videoInstructionBtn.Hide();
        else if (ModelType == ModelType.Practice)
            videoInstructionBtn.Show(currVideoId);
    }

    // Once the guide is done, a miss in the first song points to its key until a note is played perfectly.
    void OnRollHit(HitType grade)
    {
        // With the key hidden or the learner not at the primary level, hits change nothing here.
        if (!guideBtn.Active || !GlobalData.IsPrimary)
            return;
        // Only a perfect hit ends the blinking; other grades let it go on. A miss starts it only
        // when it isn't running, so the sequences are not built twice, and never in a guided run.
        if (isGuideBtnAnimPlaying && grade == HitType.Perfect)
            StopGuideBtnAnim();
        else if (!isGuideBtnAnimPlaying && grade == HitType.Miss && !IsGuided)
            StartGuideBtnAnim();
    }

    void StartGuideBtnAnim()
    {
        GuideFunnel.FirstMiss.Report();
        var background = guideBtn.Require<Image>("Background");
        var (upper, lower) = (guideBtn["LineMask/LineUp"], guideBtn["LineMask/LineDown"]);
        guideBtn["LineMask"].Active = true;
        // One pass takes 13 frames, about 0.43 seconds; at x = -13 the upper line stands at -13
        // and the lower at 13.
        var swing = guideBtn.TweenValue(-GuideLineSwing, GuideLineSwing, 13 * animFrame, x => (upper.X, lower.X) = (x, -x));
        guideBtnLineSequence = guideBtn.Sequence().Append(swing.Linear());
        // Five frames out and twenty back make a round of about 0.83 seconds, so it loops apart
        // from the lines.
        guideBtnBackgroundSequence = guideBtn.Sequence()
            .Append(background.TweenAlpha(0, 5 * animFrame))
            .Append(background.TweenAlpha(1, 20 * animFrame));
        guideBtnLineSequence.Loop();
        guideBtnBackgroundSequence.Loop();
    }
}
