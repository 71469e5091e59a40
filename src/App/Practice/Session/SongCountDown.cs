using System.Collections;

namespace Vesk.App.Practice;

/// <summary>Decides whether "3, 2, 1" comes before play, and lets the song go on afterwards.</summary>
public sealed class SongCountDown : SongPart
{
    /// <summary>Up to this second the song's own count-in is still to come.</summary>
    const float CountInSeconds = 1;

    /// <summary>The learner's switch.</summary>
    public bool isCountDown = true;

    bool isCountDownFirst = true;
    Action? countDownAfterPlayCallback;

    public bool IsShown => Dial.Node.Active;

    CountDownDial Dial => Node.Require<CountDownDial>("countDownBG");

    /// <summary>What the next count-down does at its end in place of plain play.</summary>
    public void SetCountDownCallback(Action? action) => countDownAfterPlayCallback = action;

    /// <summary>The song is to go on; the next frame decides how.</summary>
    public void Enter()
    {
        Song.state = E_States.CountDown;
        isCountDownFirst = true;
    }

    /// <summary>Begins the count-down or goes on with the song, once for each time that the state was entered.</summary>
    public void Decide()
    {
        if (!isCountDownFirst)
            return;
        isCountDownFirst = false;
        ResetCountDown();
        var isUnderWay = !Song.IsGuided && Song.GetReferenceTime() > CountInSeconds;
        var isPerformance = Song.ModelType == ModelType.Performance;
        var isWanted = isCountDown ? isUnderWay || Song.isScreenRecording : isUnderWay && isPerformance;
        var seeksToCountIn = countDownAfterPlayCallback != null && Song.seekToTime <= CountInSeconds;
        if (isWanted && !seeksToCountIn)
            StartRoutine(CountDownCor());
        else
            Resume();
    }

    /// <summary>Abandons a running count-down.</summary>
    public void ResetCountDown()
    {
        StopRoutine(nameof(CountDownCor));
        Dial.Cancel();
    }

    public override void OnModeSwitched(bool isPerformance)
    {
        var canvas = Dial.Node.Require<Canvas>();
        canvas.OverrideSorting = !isPerformance;
        canvas.SortingOrder = 1;
    }

    IEnumerator CountDownCor()
    {
        var canvas = Dial.Node.Require<Canvas>();
        canvas.OverrideSorting = true;
        canvas.SortingOrder = 1;
        yield return Dial.Run();
        Resume();
    }

    void Resume()
    {
        Song.Filming.OnPlayBegins();
        var deferred = countDownAfterPlayCallback;
        countDownAfterPlayCallback = null;
        if (deferred != null)
        {
            deferred();
            return;
        }
        Song.PlayOnFloor();
        Song.state = E_States.Playing;
    }
}
