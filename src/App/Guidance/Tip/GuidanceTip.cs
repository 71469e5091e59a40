/*
 * Carries the tip through one appearance after another. UpdateText is the way in: it shows the tip
 * if it is away, decides whether the note is new, and sets timers, number and text. Taps and
 * played notes leave through HideEffect, and Dismiss then advances the guide. Begin must run
 * first, since it supplies the practice manager and asks for the video address that ShowCor waits
 * for. A run's first entrance and first tapped exit are animated; later ones switch at once.
 */
using System.Collections;
using Vesk.App.Practice;

namespace Vesk.App.Guidance;

/// <summary>What the learner sees while the band waits for a note: the bird, its hint, a number and a video button.</summary>
public sealed partial class GuidanceTip : VeskElement
{
    internal const double frame = 1 / 30.0;

    const int LongestCentredText = 16;

    public Button tipBtn = null!;
    public Button videoBtn = null!;
    public Text tipDescribeText = null!;
    public TipFigure figure = null!;

    /// <summary>The sounds with which the bird and then the bubble come in.</summary>
    public AudioClip?[] showBodyClip = [];

    public AudioClip? hideBodyClip;

    /// <summary>The tip is away, so the next text must bring it in.</summary>
    public bool isFirst = true;

    PracticeManager practiceManager = null!;
    bool isStartGuideFirst = true;
    bool isEndGuideFirst = true;
    bool isSendLog;
    bool noteIndexChanged;
    int lastNoteIndex = -1;

    CanvasGroup Bubble => tipBtn.Node.Require<CanvasGroup>();

    CanvasGroup VideoButtonGroup => videoBtn.Node.Require<CanvasGroup>();

    /// <summary>A guided run begins: the tip's first entrance and its first exit are played in full.</summary>
    public void Begin(PracticeManager practiceManager)
    {
        this.practiceManager = practiceManager;
        isStartGuideFirst = isEndGuideFirst = true;
        lastNoteIndex = -1;
        tempNumberIndex = -1;
        if (videoUrl == null)
            LoadUrl();
    }

    /// <param name="noteIndex">A note keeps its first text; -1 sets the text without a number.</param>
    public void UpdateText(string str, int noteIndex)
    {
        // Comes before the rest because the first entrance resets the numbering and the miss flags
        // that are used below.
        if (isFirst)
            Show();
        tipBtn.Interactable = true;
        if (noteIndex != lastNoteIndex)
        {
            noteIndexChanged = true;
            lastNoteIndex = noteIndex;
            StartMissTimers();
        }

        // Note 3 with text A gets a number and A; note 3 again with B changes nothing; -1 with C
        // shows C without a number. Note 3 after that counts as new and takes the next number.
        if (noteIndex != -1 && noteIndexChanged)
        {
            noteIndexChanged = false;
            SetNumber();
            SetText(str);
        }
        else if (noteIndex == -1)
        {
            SetText(str);
        }

        if (!isSendLog)
            GuideItem.SendGuideLog("DiscNavigation_start");
        isSendLog = true;
    }

    public void Show()
    {
        Node.Active = true;
        isFirst = false;
        ResetVideoDelay();
        if (isStartGuideFirst)
            RestartRoutine(ShowCor());
        else
            PoseAtRest();
        isStartGuideFirst = false;
    }

    public void Hide()
    {
        CancalFailAnim();
        // Cancelling a running hint puts the tip in its resting pose and starts tweens there, so
        // the kill must follow it.
        Node.KillTweens(deep: true);
        isSendLog = false;
        isFirst = true;
        Node.Active = false;
    }

    /// <summary>Dismisses the tip and lets the guide go on.</summary>
    /// <param name="isClick">It was tapped away; otherwise its note was played.</param>
    public void HideEffect(bool isClick)
    {
        CancalFailAnim();
        StopAllRoutines();
        if (isClick && isEndGuideFirst)
            StartRoutine(HideEffectCor());
        else
            Dismiss(isClick);
    }

    /// <summary>
    /// Lets the same note take a fresh text and the next number, without restarting the miss
    /// timers.
    /// </summary>
    public void ResetNoteIndexChanged() => noteIndexChanged = true;

    public void StartTheClick()
    {
        // Makes the next numbered note count as new even if it is the same one, so its timers
        // start again.
        lastNoteIndex = -1;
        tipBtn.Interactable = true;
    }

    public void StopTheClick() => tipBtn.Interactable = false;

    public void OnButtonClick() => HideEffect(true);

    protected override void OnCreate() => Listen<ToggleValueChangeMessage>(PlayToggleValueChange);

    protected override void OnEnable() => ShowLyric(false);

    protected override void OnDisable() => ShowLyric(true);

    // The words of the song stand where the tip does.
    void ShowLyric(bool isShown)
    {
        if (Node.Parent?.Find("lyricBg") is { IsDestroyed: false } lyric)
            lyric.Require<CanvasGroup>().Alpha = isShown ? 1 : 0;
    }

    void SetText(string hint)
    {
        var text = tipDescribeText;
        text.Value = hint;
        // 16 characters stay centred; from 17 on the text is left-aligned in a narrower, slightly
        // taller box.
        if (hint.Length > LongestCentredText)
        {
            text.Node.X = 34;
            text.Node.Size = new Vector2(626.45f, 136.6f);
            text.Align = TextAnchor.MiddleLeft;
        }
        else
        {
            text.Node.X = 0;
            text.Node.Size = new Vector2(710, 132);
            text.Align = TextAnchor.MiddleCenter;
        }
    }

    void Dismiss(bool isClick)
    {
        Hide();
        var runner = app.guideManager.GuideItem;
        runner.Notes.recordOrder++;
        // A tap sets the flag; a played note leaves it as it was.
        runner.guideFlag |= isClick;
    }

    void PoseAtRest()
    {
        Node.KillTweens(deep: true);
        figure.PoseAtRest();
        PoseBadge(isShown: true);
        PoseBubbles(isShown: true);
        Badge.SpinStars();
    }

    /// <summary>
    /// The entrance works by scale and the miss hint by opacity, so both are reset here. The
    /// bubbles' opacity returns to 1 even in the hidden pose, where zero scale does the hiding.
    /// </summary>
    void PoseBubbles(bool isShown)
    {
        tipBtn.Node.Scale = videoBtn.Node.Scale = isShown ? Vector2.One : Vector2.Zero;
        tipDescribeText.Color = tipDescribeText.Color.WithAlpha(isShown ? 1 : 0);
        Bubble.Alpha = 1;
        VideoButtonGroup.Alpha = 1;
        Reason.Alpha = 0;
        tipBtn.Interactable = VideoButtonGroup.BlocksPointer = true;
        videoBtn.Node.Active = !IsVideoUrlNull();
    }

    void ResetGuideTip()
    {
        Node.KillTweens(deep: true);
        missFirst = false;
        missSecond = false;
        NumberIndex = 1;
        figure.PoseOffstage();
        PoseBadge(isShown: false);
        PoseBubbles(isShown: false);
    }

    IEnumerator ShowCor()
    {
        ResetGuideTip();
        // An empty address counts as an answer, so a tip without a video still comes in; null
        // keeps it waiting.
        yield return Wait.Until(() => videoUrl != null);
        PlayEntrySound(0);
        yield return Wait.Seconds(0.1);

        videoBtn.Node.Active = !IsVideoUrlNull();
        // The parts are timed to meet: the bird arrives by frame 18, when the bubble opens; the
        // badge starts at 22.5 and takes 16, so the text appears at 38.5 as the stars begin to
        // turn.
        var steps = Node.Sequence()
            .Insert(18 * frame, () => PlayEntrySound(1))
            .Insert(18 * frame, tipBtn.Node.TweenScale(1, 4.5 * frame))
            .Insert(22.5 * frame, ShowNumberSequence)
            .Insert(38.5 * frame, tipDescribeText.TweenAlpha(1, 3 * frame))
            .Insert(41.5 * frame, videoBtn.Node.TweenScale(1, 3 * frame))
            .Insert(50 * frame, PulseVideoButton);
        figure.Enter(steps);
    }

    IEnumerator HideEffectCor()
    {
        // Ends a half-played entrance, so that the exit starts from a known pose.
        PoseAtRest();

        // A button that is switched off itself would spring back to its resting size.
        numberRect.Active = tipBtn.Interactable = VideoButtonGroup.BlocksPointer = false;
        tipDescribeText.Color = tipDescribeText.Color.WithAlpha(0);
        app.audioManager.PlaySFX(hideBodyClip);
        // The bubble is gone at 0.45 s, the video button at 0.6 s and the bird, which needs 0.55
        // s, at 1.4 s; then the guide goes on.
        yield return Node.Sequence()
            .Insert(0.2, tipBtn.Node.TweenScale(0, 0.25))
            .Insert(0.45, videoBtn.Node.TweenScale(0, 0.15))
            .Insert(0.85, figure.Leave());
        isEndGuideFirst = false;
        Dismiss(isClick: true);
    }

    void PlayEntrySound(int index) => app.audioManager.PlaySFX(showBodyClip.ElementAtOrDefault(index));
}
