using System.Collections;

namespace Vesk.App.Practice;

// The "3, 2, 1" before play goes on.
public sealed partial class PracticeManager
{
    /// <summary>Up to this second the song's own count-in is still to come.</summary>
    const float CountInSeconds = 1;
    const float CountDownSeconds = 3;
    const float CountDownFade = 0.1f;
    const float RingDegrees = -360;

    // When each digit comes and how long it grows.
    static readonly (string Digit, float At, float Growth)[] Digits = [("3", 0.05f, 0.25f), ("2", 1, 0.3f), ("1", 2, 0.3f)];

    public bool isCountDown = true;

    bool isCountDownFirst = true;
    Action? countDownAfterPlayCallback;

    public bool IsCountDownShown => countDownBG.Active;

    /// <summary>What the next count-down does at its end in place of plain play.</summary>
    public void SetCountDownCallback(Action? action) => countDownAfterPlayCallback = action;

    public void ResetCountDown()
    {
        StopRoutine(nameof(CountDownCor));
        countDownBG.KillTweens(deep: true);
        countDownBG.Active = false;
    }

    void EnterCountDown() => (state, isCountDownFirst) = (E_States.CountDown, true);

    void CountDown()
    {
        isCountDownFirst = false;
        ResetCountDown();
        var isUnderWay = !IsGuided && GetReferenceTime() > CountInSeconds;
        var isWanted = isCountDown ? isUnderWay || isScreenRecording : isUnderWay && ModelType == ModelType.Performance;
        var seeksToCountIn = countDownAfterPlayCallback != null && seekToTime <= CountInSeconds;
        if (isWanted && !seeksToCountIn)
            StartRoutine(CountDownCor());
        else
            Resume();
    }

    // One time line for all of it, so that the three seconds don't grow by a frame with every step.
    IEnumerator CountDownCor()
    {
        var fader = countDownBG.Require<CanvasGroup>();
        var digit = countDownText.Node;
        (countDownBG.Active, fader.Alpha, countDownIcon.Rotation, countDownText.Value) = (true, 0, 0, Digits[0].Digit);
        (countDownCanvas.OverrideSorting, countDownCanvas.SortingOrder) = (true, 1);
        countDownBG.SetScale(1);
        digit.SetScale(0.5f);

        var steps = countDownBG.Sequence()
            .Insert(0, fader.TweenAlpha(1, CountDownFade))
            .Insert(0, countDownIcon.TweenRotation(RingDegrees, CountDownSeconds).Linear())
            .Insert(CountDownSeconds - CountDownFade, countDownBG.TweenScale(0, CountDownFade));
        foreach (var (text, at, growth) in Digits)
        {
            steps.Insert(at, () => countDownText.Value = text)
                .Insert(at, digit.TweenValue(0.5f, 1.2f, growth, digit.SetScale))
                .Insert(at + growth, digit.TweenScale(1, 0.2));
        }
        yield return steps;

        countDownBG.Active = false;
        Resume();
    }

    void Resume()
    {
        RunRecordingHooks();
        var deferred = countDownAfterPlayCallback;
        countDownAfterPlayCallback = null;
        if (deferred != null)
        {
            deferred();
            return;
        }
        PlayOnFloor();
        state = E_States.Playing;
    }
}
