/*
 * Turns a tap on a card's round button into one of three outcomes: a card at the side is brought
 * into view, a closed lesson plays the lock hint, and an open one is loaded. Init ties the button
 * to its card, whose lesson and state UpdateView reads to choose the icon, the circle's color and
 * the ring. The testers' copy is known by the end of its node's name, finds its card in the
 * hierarchy, and checks a tap in the same order.
 */
using System.Collections;
using Vesk.App.Guidance;

namespace Vesk.App.Learning;

/// <summary>The round button of a lesson card: it starts the lesson, or says why it can't.</summary>
public sealed class StudyLessonEntryItem : VeskElement
{
    /// <summary>
    /// Seconds after which a tester's pass is finished off even if the load hasn't called back.
    /// </summary>
    const float TestPassLimit = 4.5f;

    public Text hintText = null!;
    public Image @lock = null!;
    public Node videoIcon = null!, practiceIcon = null!, gameIcon = null!;
    public Node chordIcon = null!, rhythmIcon = null!, pitchIcon = null!;
    public Image circleImage = null!;
    public Color circleLockColor, circleEnableColor, circleInViewColor;

    /// <summary>Breathes around the button that is to be tapped next.</summary>
    public Idle ring = null!;

    public AudioClip? failClip;
    public float fadeTime = 0.5f;
    public float waitTime = 1.5f;

    StudyLessonItem studyLessonItem = null!;

    /// <summary>
    /// The order matters: rhythmTrainer and pitchTrainer also contain "Trainer", so they must be
    /// tested before the general case that gives the chord icon.
    /// </summary>
    Node KindIcon => studyLessonItem.lessonData switch
    {
        { lessonType: LessonType.Video } => videoIcon,
        { lessonType: LessonType.Practice } => practiceIcon,
        { gameType: var type } when type.Contains("rhythmTrainer") => rhythmIcon,
        { gameType: var type } when type.Contains("pitchTrainer") => pitchIcon,
        { gameType: var type } when type.Contains("Trainer") => chordIcon,
        _ => gameIcon,
    };

    /// <summary>
    /// Meant to be called once for a button, as each call adds another click handler.
    /// </summary>
    public void Init(StudyLessonItem item)
    {
        studyLessonItem = item;
        Node.Require<Button>().OnClick.Add(OnButtonClick);
    }

    public bool IsUnlock()
    {
        // A lesson of invalid type counts as closed, whatever its state says.
        if (studyLessonItem.lessonData.lessonType != LessonType.Null_Invalid)
            return studyLessonItem.lessonState.isEnabled;
        Logger.Error("LessonTypeError!");
        return false;
    }

    public void UpdateView()
    {
        ring.Enabled = studyLessonItem.IsInView && IsUnlock() && !studyLessonItem.lessonState.IsPassed;
        if (IsUnlock())
            ShowUnlockIcon();
        else
            ShowLockIcon();
    }

    public void ShowUnlockIcon() => ShowOnly(KindIcon, studyLessonItem.IsInView ? circleInViewColor : circleEnableColor);

    public void ShowLockIcon() => ShowOnly(@lock.Node, circleLockColor);

    public void OnButtonClick()
    {
        if (!studyLessonItem.IsInView)
        {
            studyLessonItem.BringIntoView();
            return;
        }
        ReportClick();
        if (!IsUnlock())
        {
            StartRoutine(HintAnim());
            return;
        }
        // Set before loading, because the panel reads it when the learner leaves the board.
        studyLessonItem.manager.panel.clickVideo = studyLessonItem.lessonData.lessonType == LessonType.Video;
        app.playgroundManager.LoadLesson();
    }

    /// <summary>The testers' copy of the button passes the lesson without playing it.</summary>
    public void OnButtonClick_dev()
    {
        if (!studyLessonItem.IsInView)
        {
            studyLessonItem.BringIntoView();
        }
        else if (!IsUnlock())
        {
            StartRoutine(HintAnim());
        }
        else if (!HoldsMask)
        {
            // While the mask is held, further taps do nothing; onFinish releases it, called by the
            // timer or by the load.
            HoldMask(true);
            RestartRoutine(co_Finish());
            app.playgroundManager.LoadLesson_dev(onFinish);
        }
    }

    public IEnumerator HintAnim()
    {
        var button = Node.Require<Button>();
        // The fades change the alpha of both colors, so they are kept here and put back at the
        // end. The button is off meanwhile, so that a second tap on it doesn't start from
        // half-faded colors. With the default times the hint lasts 0.5 + 1.5 + 0.5 = 2.5 seconds.
        var lockColor = @lock.Color;
        var hintColor = hintText.Color;
        button.Interactable = false;
        AudioManager.Instance?.PlaySFX(failClip);
        yield return @lock.TweenAlpha(0, fadeTime);
        hintText.Node.Active = true;
        yield return Wait.Seconds(waitTime);
        yield return hintText.TweenAlpha(0, fadeTime);
        hintText.Node.Active = false;
        @lock.Color = lockColor;
        hintText.Color = hintColor;
        button.Interactable = true;
    }

    protected override void OnCreate()
    {
        if (!Node.Name.EndsWith(".dev"))
            return;
        Node.Active = app.IsDevMode;
        studyLessonItem = Node.GetAbove<StudyLessonItem>()!;
    }

    static void ReportClick()
    {
        if (GuideManager.GetPractice())
            LogSender.Send_Navigation("StudyCourseFirstVideo");
        if (GlobalData.IsKeyboard)
            TallyoSender.Send_Click(TallyoEventID.StudyPiano, "点击课程板");
    }

    void ShowOnly(Node shown, Color circle)
    {
        circleImage.Color = circle;
        // A new kind of icon has to be added to this list too, or it is never switched on or off.
        foreach (var icon in new[] { @lock.Node, videoIcon, practiceIcon, gameIcon, chordIcon, rhythmIcon, pitchIcon })
            icon.Active = icon == shown;
    }

    IEnumerator co_Finish()
    {
        yield return Wait.Seconds(TestPassLimit);
        onFinish();
    }

    void onFinish()
    {
        HoldMask(false);
        // Goes through all the cards, so that a lesson opened by this pass also loses its lock.
        foreach (var card in studyLessonItem.manager.itemList)
            card.entryItem.UpdateView();
    }
}
