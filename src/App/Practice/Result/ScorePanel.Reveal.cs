/*
 * Plays the result step by step: effects, counting rings, stars, biscuits, the closing words, and
 * then the buttons and a possible offer to share. StartShow runs these in order, each wait holding
 * back what follows. The server's reply arrives beside it through OnPracticeDataReturn, and
 * StopWaiting gives up on it; both set flags that AwaitReply polls. LoadBiscuits has to run
 * earlier, or the biscuits step is skipped.
 */
using System.Collections;
using System.Globalization;
using Vesk.App.Guidance;
using Vesk.App.Learning;
using Vesk.App.Social;

namespace Vesk.App.Practice;

public sealed partial class ScorePanel
{
    const float ClipDelay = 0.25f;
    const float FadeSeconds = 3;
    const float ReplyPatience = 10;
    const string LeadingText = "301205";
    const string FailureLimitText = "200009";
    const int FirstEncouragement = 401375;
    const int Encouragements = 6;

    /// <summary>Percent of all learners; to have left fewer behind is nothing to be praised for.</summary>
    const int WorthTelling = 50;

    static readonly string[] Praise = ["301204", "301221", "301222", "301223", "301224", "301225"];

    // Both are counted from the middle of the upper edge.
    static readonly Vector2 BiscuitsPlace = new(591.28f, -77.3f);
    static readonly Vector2 CellsPlace = new(443, -77.3f);

    public AudioClip? winClip;
    public AudioClip? loseClip;
    public AudioClip? winClipFollowUp;
    public AudioClip? loseClipFollowUp;
    public Node passEffect = null!;
    public Node unPassEffect = null!;
    public CanvasGroup main = null!;
    public MessageBoard_ScorePanel messageBoard = null!;
    public Color litShareColor;
    public Color litShareEdgeColor;
    /// <summary>
    /// Failures in a row as of the last check; back to 0 after a pass or once the limit is reached.
    /// </summary>
    public int continuousFailedNum;

    BiscuitsCoinWidgetView? biscuits;
    bool hasPracticeDataReturned;
    bool isReplyLate;

    /// <summary>Counts this run, as long as the learner knows nothing of Practice mode. True when it is time to tell.</summary>
    public bool CheckContinuousFailedGuide() =>
        GuideManager.IsPending(NavigationProgressDefine.MAXFAILEDpracticemode)
        && GuideManager.IsPending(NavigationProgressDefine.practicemode1)
        && CheckIsMaxContinuousFailed();

    /// <summary>
    /// Each call counts the run again, so call it once per run. The streak is stored per user and
    /// lesson name. With a limit of 3 and 2 stored, a failure makes 3: the method returns true and
    /// stores 0, so the next streak starts afresh.
    /// </summary>
    public bool CheckIsMaxContinuousFailed()
    {
        var key = $"{app.userManager.me?.id}{Lesson?.chineseName}FailedNum";
        var failures = IsPassed ? 0 : StoredSettings.GetInt(key, 0) + 1;
        var isMax = !IsPassed && failures >= ServerText.Int(StrRes.GetText(FailureLimitText));
        continuousFailedNum = isMax ? 0 : failures;
        StoredSettings.SetInt(key, continuousFailedNum);
        return isMax;
    }

    void LoadBiscuits()
    {
        var widget = VeskResLoader.LoadAndInstantiate_Base("Prefabs/UI/Widget/BiscuitsCoinWidget", Node);
        widget.SetAnchor(new(0.5f, 1));
        widget.AnchoredPosition = BiscuitsPlace;
        biscuits = widget.Get<BiscuitsCoinWidgetView>();
        // Hidden until StartShow has lit the stars.
        biscuits?.Hide();
    }

    // It counts beside the rings, so that nobody has to wait for it.
    void CountCells()
    {
        if (app.userManager.me is not { musicCellChange: > 0 } me)
            return;
        var cells = LoadHelper.LoadGameObjectAndGetScript<MusicCellWidgetView>("Widget/MusicCellWidget", Node);
        cells.Node.SetAnchor(new(0.5f, 1));
        cells.Node.AnchoredPosition = CellsPlace;
        cells.RefreshMusicCell(me.musicCellChange, null);
        // Cleared once shown, so that a later reply doesn't count the same cells again.
        me.musicCellChange = 0;
    }

    IEnumerator StartShow()
    {
        PlayEffects();
        yield return CountUp();
        yield return LightStars();
        biscuits?.PlayAddBiscuitEffect(app.playgroundManager.GetLessonState()?.lessonGetBiscuitNum ?? 0, false);
        yield return AwaitReply();

        // The buttons aren't to look ready before one can tap them.
        var isFirstSong = IsPassed && app.campaignManager.IsMeet_20180501SharePromote();
        var offersShare = isFirstSong || app.userManager.plan.isJustPassedOneStudyPlanDay;
        if (offersShare)
            yield return HoldForShare(isFirstSong);
        // Only chosen here; it is heard when the music is started further down.
        AudioManager.Instance.musicSource.Clip = IsPassed ? winClipFollowUp : loseClipFollowUp;
        EnableButtons();
        if (IsSong && Lesson is VeskPractice)
        {
            messageBoard.Node.Active = true;
            messageBoard.SetStatus(IsPassed, LastWordSendStatus.BeforeSend);
        }
        // A run for which a remedy is offered is not added to the failure streak, because the
        // check that counts it comes second. The test for an exercise comes last, so a run without
        // one still counts.
        if (remedy is null && CheckContinuousFailedGuide() && Exercise is not null)
            app.guideManager.GuideItem.Songs.ContinuousFailedGuide();
        if (offersShare)
            OfferShare(isFirstSong);
        yield return Wait.Seconds(offersShare ? 0.5 : 1.5);

        // The panel may have been closed during the wait, and its music must not start then.
        if (isClose)
            yield break;
        // The film's page plays the music when it closes.
        if (!app.canvasManager.Contains(VeskPanel.ScreenRecordingSharePanel))
            AudioManager.Instance.PlayMusic();
        shareButton.Interactable = true;
    }

    void PlayEffects()
    {
        (IsPassed ? passEffect : unPassEffect).Active = true;
        After(ClipDelay, () => AudioManager.Instance.PlaySFX(IsPassed ? winClip : loseClip));
    }

    IEnumerator CountUp()
    {
        (ScoreDataAnim Ring, int Figure)[] figures =
        [
            (scoreRing, _score), (pitchRing, _pitch), (rhythmRing, _rhythm),
            (highestScoreRing, _highestScore), (gameScoreRing, _highestScore),
        ];
        var counting = 0;
        // A ring that isn't active is left out, as it might never call back and the wait below
        // would not end. A figure of 90 takes about 1.5 seconds at 60 points a second. The wait
        // also lasts as long as the panel's own sound plays.
        foreach (var (ring, figure) in figures.Where(entry => entry.Ring.Node.Active))
        {
            counting++;
            ring.StartAnim(figure, () => counting--);
        }
        var sound = Node.Get<AudioSource>();
        yield return Wait.While(() => counting > 0 || sound is { IsPlaying: true });
    }

    IEnumerator LightStars()
    {
        var isLit = false;
        Node.Require<StarController>("_Stars").SetViewWithAnim(0, 0, _stars, () => isLit = true);
        // The fade runs on for three seconds by itself; only the stars are waited for.
        main.TweenAlpha(1, FadeSeconds);
        yield return Wait.Until(() => isLit);
    }

    IEnumerator AwaitReply()
    {
        // Ends on the reply, on StopWaiting or after ten seconds. A reply that was there already
        // has set the text, so it is left alone; one that comes later still replaces the words
        // chosen here.
        for (var waited = 0f; !hasPracticeDataReturned && !isReplyLate && waited < ReplyPatience; waited += Clock.DeltaTime)
            yield return null;
        if (!hasPracticeDataReturned)
            finishText.Value = LastWord();
    }

    IEnumerator HoldForShare(bool isFirstSong)
    {
        if (isFirstSong)
            LightShareButton();
        // The mask is held for a second before StartShow goes on to enable the buttons.
        HoldMask(true);
        yield return Wait.Seconds(1);
        HoldMask(false);
    }

    void OfferShare(bool isFirstSong)
    {
        // The first song goes to the ordinary share panel even when it was filmed. Otherwise a
        // film has its own page, and the share panel is offered only away from the play map.
        if (!isFirstSong && IsFilmed)
        {
            OpenScreenRecordingSharePanel();
        }
        else if (!IsOnPlayMap && app.canvasManager.OfferPanel(VeskPanel.SharePanel))
        {
            PrepareShare();
            if (!isFirstSong)
                return;
            // Otherwise it would open after every run of this song.
            GuideManager.MarkDone("firstshare");
            SharePanel.Instance?.PromiseReward();
        }
    }

    void LightShareButton()
    {
        var face = shareButton.Node.Require<Image>();
        face.Color = litShareColor;
        face.EdgeColor = litShareEdgeColor;
        Node["ShareGlow"].Active = true;
    }

    void OnPracticeDataReturn(Json_progress reply)
    {
        // While one still waits, this reply is about an earlier run, for which the server was away.
        if (Outbox.Instance.Holds("progress/createOne"))
            return;
        hasPracticeDataReturned = true;
        CountCells();
        var behind = ScoreRules.PercentBehind(ServerText.Float(reply.leadingRatio));
        // A passed run ahead of 50 percent or more is told so; at 49, or after a failure, LastWord
        // chooses the text.
        finishText.Value = IsPassed && behind >= WorthTelling ? StrRes.Format(LeadingText, behind) : LastWord();
    }

    void StopWaiting() => isReplyLate = true;

    /// <summary>
    /// A failure draws one of six consecutive text ids, 401375 to 401380, so a change to the count
    /// needs texts under all the ids in the range.
    /// </summary>
    string LastWord() => StrRes.GetText(IsPassed
        ? Praise[Stage.Random.Next(Praise.Length)]
        : (FirstEncouragement + Stage.Random.Next(Encouragements)).ToString(CultureInfo.InvariantCulture));
}
