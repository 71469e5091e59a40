/*
 * Shows a lesson's best score on its card and, after a better run, plays the step from the old
 * value to the new one. UpdateHighestMaxScore is the way in and picks one of three cases: zero,
 * the plain score, or the ShowRise routine. ShowRise waits, lets FlyUp and SlideIn move the texts,
 * and ends in OpenScrollTouchableByMusicCell. Apart from the zero case, these paths finish by
 * handing the carousel back through the scroll controller.
 */
using System.Collections;
using Vesk.App.Practice;

namespace Vesk.App.Learning;

/// <summary>The best score on a lesson card. After a better run it shows the old one, the rise, and then the new one.</summary>
public sealed class HighestScoreView : WidgetViewBase
{
    const float Beat = 0.5f;
    const float SecondsPerStar = 0.15f;

    public Text highestScoreTex = null!;
    public AudioClip? musicCellBigClip;
    public Vector2 initAnchorPos = new(-393, 101.5f);
    public Vector2 initPivot = new(0, 0.5f);

    bool isUpdate;

    /// <summary>A rise is being shown; its end hands the carousel back.</summary>
    public bool IsRising { get; private set; }

    public override void Init()
    {
        Node.Require<Text>("Text").Value = StrRes.GetText("100108");
        rtf.Pivot = initPivot;
        rtf.AnchoredPosition = initAnchorPos;
    }

    public override void Show() => Node.Active = true;

    public override void Hide() => Node.Active = false;

    public override void UpdateView() { }

    public void SetMaxHighestScore(int num) => highestScoreTex.Value = $" {num}";

    /// <summary>Only the first request in the card's life acts.</summary>
    public void UpdateHighestMaxScore(LessonState state)
    {
        if (isUpdate)
            return;
        isUpdate = true;
        // A closed lesson, or a state without a score, shows 0 and doesn't touch the carousel.
        if (state is not ScoredState { isEnabled: true } scored)
        {
            SetMaxHighestScore(0);
        }
        else if (scored is { isUpdateHighestScore: true, highestScoreIncrement: > 0 })
        {
            StartRoutine(ShowRise(scored));
        }
        else
        {
            SetMaxHighestScore(ScoreRules.Hundredths(scored.highestScore));
            OpenScrollTouchable(state);
        }
    }

    public void OpenScrollTouchable(LessonState state) => StudyCourseManager.GetInstance()?.scrollController.HandBack(state);

    public IEnumerator OpenScrollTouchableByMusicCell(LessonState state)
    {
        yield return null;
        if (state.isGoToNextLesson)
            yield return Wait.Seconds(Beat);
        // Cleared before the hand-back, so that a star animation ending later sees no rise and
        // hands the carousel back itself.
        IsRising = false;
        OpenScrollTouchable(state);
    }

    public void OpenTouchable(LessonState state) => StartRoutine(OpenScrollTouchableByMusicCell(state));

    IEnumerator ShowRise(ScoredState state)
    {
        var best = ScoreRules.Hundredths(state.highestScore);
        var rise = state.highestScoreIncrement;
        IsRising = true;
        // Used up before the first wait, so that a card built later from the same state doesn't
        // play this rise again.
        state.isUpdateHighestScore = false;
        // Both numbers are in hundredths: a best of 87 with a rise of 5 starts from 82.
        SetMaxHighestScore(best - rise);
        // Grows with the stars: at star level 3 it waits 1 + 4 * 0.15 = 1.6 seconds.
        yield return Wait.Seconds(1 + (ScoreRules.ScoreToStarLevel(state.highestScore) + 1) * SecondsPerStar);
        AudioManager.Instance?.PlaySFX(musicCellBigClip);
        FlyUp(rise).Append(() => SlideIn(best));
        // FlyUp takes two beats and SlideIn a third. Only practice waits for the slide to end as
        // well.
        yield return Wait.Seconds(state is PracticeState ? 3 * Beat : 2 * Beat);
        yield return OpenScrollTouchableByMusicCell(state);
    }

    Sequence FlyUp(int rise)
    {
        var cell = Node["MusicCell"];
        var flying = Node.Require<Text>("HighestScoreFlyText");
        flying.Value = $"+{rise}";
        flying.Node.Active = true;
        return Node.Sequence()
            .Append(cell.TweenScale(1.5f, Beat).Linear())
            .Join(flying.TweenAlpha(1, Beat).Linear())
            .Join(flying.Node.TweenLocalY(122, Beat).Linear())
            .Append(cell.TweenScale(1, Beat).Linear())
            .Join(flying.TweenAlpha(0, Beat).Linear())
            .Join(flying.Node.TweenLocalY(180, Beat).Linear())
            .Append(() => flying.Node.Active = false);
    }

    void SlideIn(int best)
    {
        // Moved up, the old score still reaches into the window with its last row.
        var oldScore = highestScoreTex.Node;
        // The local keeps hold of the old text, because the field points to the new one before
        // this tween completes.
        oldScore.TweenLocalY(59.5f, Beat).Linear().OnComplete(() => oldScore.Active = false);

        highestScoreTex = Node.Require<Text>("ScoreTex_Move");
        SetMaxHighestScore(best);
        highestScoreTex.Node.TweenLocalY(0, Beat).Linear();
    }
}
