using Vesk.App.Tuner;
using Vesk.Hearing;

namespace Vesk.App.Practice;

// Why a song or a rhythm drill was not passed or lost stars, where the engine knows it, and the button that leads to what helps.
public sealed partial class ScorePanel
{
    const string TuneText = "990011";
    const string MeasureText = "994041";

    public Sprite? tuneIcon;
    public Sprite? measureIcon;

    MissReason? tappedReason;
    Choice? remedy;

    MissReason Reason => tappedReason is { } reason and not MissReason.Various ? reason
        : IsSong ? PeluAU.Engine.MissReason
        : MissReason.Various;

    /// <summary>The notes were right, but their time has cost stars.</summary>
    bool IsMistimed => _stars < 3 && Reason is MissReason.TooLate or MissReason.TooEarly;

    /// <summary>The song begins again, with the delay check before it.</summary>
    public void MeasureDelay()
    {
        AndroidAgent.WantLatencyMeasurement();
        app.canvasManager.SwitchPanel(app.canvasManager.ReturnPanel(1)!.panelTag);
    }

    public void Tune()
    {
        PopMe();
        PlayToggle.GetInstance()?.OnClickTuner();
    }

    void ShowReason()
    {
        (var reason, remedy) = IsPassed && !IsMistimed ? (null, null) : FindReason();
        Node["Reason"].Active = reason is not null;
        Node.Require<Text>("Reason").Value = reason ?? "";
    }

    (string? Text, Choice? Remedy) FindReason() => Reason switch
    {
        // Whoever clicks the keys on the screen needs no microphone.
        MissReason.NothingHeard when _pitch == 0 && tappedReason is null => (StrRes.GetText(GlobalData.IsKeyboard ? "996913" : "996640"), null),
        MissReason.TooLate => (StrRes.GetText(IsSong ? "994713" : "996664"), DelayCheck),
        MissReason.TooEarly => (StrRes.GetText(IsSong ? "994714" : "996665"), DelayCheck),
        MissReason.Transposed => (StrRes.GetText("994715"), null),
        MissReason.OctaveTooHigh => (StrRes.GetText("996914"), null),
        MissReason.OctaveTooLow => (StrRes.GetText("996915"), null),
        MissReason.TooMany => (StrRes.GetText("996667"), null),
        _ when Exercise is not { HasBrokenOff: true } => (null, null),
        _ when TuningAdvice.Choose("994709", "994710", "994711", "994712") is { } advice =>
            (advice, new Choice(TuneText, tuneIcon, Tune)),
        _ => (StrRes.GetText("994708"), null),
    };

    /// <summary>There is none where the delay of the device is known, nor for who has passed.</summary>
    Choice? DelayCheck =>
        !IsPassed && AndroidAgent.MayLatencyBeWrong() ? new Choice(MeasureText, measureIcon, MeasureDelay) : null;
}
