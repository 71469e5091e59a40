/*
 * Closes a run in one of two ways. ShowScorePanel picks the routine: SendScore stores a
 * performance's figures in the practice state and opens the score panel, while ShowPracticeScore
 * shows a pass's figures for two seconds and may start the next pass. Both reset the roll's counts
 * only after the figures have been read or shown.
 */
using System.Collections;
using Vesk.App.Learning;

namespace Vesk.App.Practice;

// What follows a run: the result of a performance, or a short look at the figures of a practice pass.
public sealed partial class PlayToggle
{
    const float PracticeScoreSeconds = 2;

    bool isShowing;

    TablatureViewController Tablature => practiceManager.tablatureVC;

    public void ShowScorePanel()
    {
        // While practice figures are already up, a further call falls past this branch, and the
        // last one is closed to practice, so no second routine starts.
        if (IsPractising && !isShowing)
            StartRoutine(ShowPracticeScore());
        else if (practiceManager.Guides.OnlyListens)
            app.canvasManager.SwitchPanel(VeskPanel.NoInstrumentMapPanel);
        else if (!IsPractising && practiceManager.practiceState is { } state && Tablature.IsSend())
            RestartRoutine(SendScore(state));
    }

    public void SendPracticeTimes() => new Http_PracticeTimesLog
    {
        userId = ServerInterface.getUserId(),
        lessonType = "practice",
        lessonId = practiceManager.practice?.id ?? "",
        count = $"{practiceCount}",
    }.Send();

    IEnumerator SendScore(PracticeState state)
    {
        // The state has to be filled before the film and the score panel receive it, and before
        // ResetRollsCount below.
        state.score = Tablature.GetScore();
        state.pitchScore = Tablature.GetPitch();
        state.rhythmScore = Tablature.GetRhythm();
        state.progress = Tablature.GetProgress();
        state.duration = practiceManager.GetReferenceTime();
        practiceManager.film?.SetResult(state);
        OpenScorePanel(state);
        app.playgroundManager.FinishCurrentLesson();
        Tablature.ResetRollsCount();
        ShowButton(false);
        yield return null;

        if (state.score >= ScoreRules.PassMark)
            Tallyo.FinishLevel(practiceManager.LevelId);
        else
            Tallyo.FailLevel(practiceManager.LevelId);
        // The play button stays hidden until the score panel has left the canvas.
        yield return Wait.While(() => app.canvasManager.Contains(VeskPanel.ScorePanel));
        ShowButton(true);
    }

    static void OpenScorePanel(PracticeState state)
    {
        // An equal score is no record, nor is a lead that is lost in Hundredths; the old best is
        // then shown.
        var isRecord = ScoreRules.Hundredths(state.score) > ScoreRules.Hundredths(state.highestScore);
        var best = isRecord ? state.score : state.highestScore;
        ScorePanel.Open(state.score, state.pitchScore, state.rhythmScore, best, LessonType.Practice);
    }

    IEnumerator ShowPracticeScore()
    {
        isShowing = true;
        Tablature.ShowPracticeScore();
        yield return Wait.Seconds(PracticeScoreSeconds);
        // Cleared before the early exit below, so that the next pass can show its figures.
        isShowing = false;
        Tablature.DisablePracticeScore();

        // Meanwhile the learner may have paused, or begun another pass.
        if (practiceManager.state != E_States.Stopped)
            yield break;
        Tablature.ResetRollsCount();
        yield return null;
        if (IsOn)
            practiceManager.ToggleOn();
    }
}
