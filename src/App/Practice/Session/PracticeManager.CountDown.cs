/*
 * Decides whether play resumes at once or after the dial. EnterCountDown sets the state, CountDown
 * makes the choice, and both ways end in Resume, which runs either the stored callback or plain
 * play. ResetCountDown has to stop the routine as well as the dial, or Resume could still follow.
 */
using System.Collections;

namespace Vesk.App.Practice;

// The "3, 2, 1" before play goes on.
public sealed partial class PracticeManager
{
    /// <summary>Up to this second the song's own count-in is still to come.</summary>
    const float CountInSeconds = 1;

    public bool isCountDown = true;

    bool isCountDownFirst = true;
    Action? countDownAfterPlayCallback;

    public bool IsCountDownShown => countDownBG.Active;

    /// <summary>What the next count-down does at its end in place of plain play.</summary>
    public void SetCountDownCallback(Action? action) => countDownAfterPlayCallback = action;

    public void ResetCountDown()
    {
        StopRoutine(nameof(CountDownCor));
        countDownBG.Require<CountDownDial>().Cancel();
    }

    void EnterCountDown() => (state, isCountDownFirst) = (E_States.CountDown, true);

    void CountDown()
    {
        isCountDownFirst = false;
        ResetCountDown();
        var isUnderWay = !IsGuided && GetReferenceTime() > CountInSeconds;
        var isWanted = isCountDown ? isUnderWay || isScreenRecording : isUnderWay && ModelType == ModelType.Performance;
        // A callback with a seek to 1 second or less skips the dial even while recording. Without
        // a callback, a song at 0.5 seconds gets the dial only if isCountDown and recording are
        // both on.
        var seeksToCountIn = countDownAfterPlayCallback != null && seekToTime <= CountInSeconds;
        if (isWanted && !seeksToCountIn)
            StartRoutine(CountDownCor());
        else
            Resume();
    }

    IEnumerator CountDownCor()
    {
        (countDownCanvas.OverrideSorting, countDownCanvas.SortingOrder) = (true, 1);
        yield return countDownBG.Require<CountDownDial>().Run();
        Resume();
    }

    void Resume()
    {
        RunRecordingHooks();
        var deferred = countDownAfterPlayCallback;
        // Cleared before the call, so that it serves once and the callback may set another.
        countDownAfterPlayCallback = null;
        if (deferred != null)
        {
            // The callback takes over entirely: neither PlayOnFloor nor the Playing state is set
            // here, so it has to see to both if it wants them.
            deferred();
            return;
        }
        PlayOnFloor();
        state = E_States.Playing;
    }
}
