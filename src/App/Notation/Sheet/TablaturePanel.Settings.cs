using Vesk.App.Practice;

namespace Vesk.App.Notation;

// The switches of the bar, and putting all tools away.
public sealed partial class TablaturePanel
{
    const string CountDownSwitch = "countDownToggle";
    const float SettingsAwayY = 140;
    const float SlideSeconds = 0.35f;

    /// <summary>Seconds for the bar to come back after a pause, before it is put away with the rest.</summary>
    const float PauseBeforeHiding = 0.45f;

    public void AccompanyOnValueChanged(bool ison)
    {
        SongSettings.Accompaniment.IsOn = ison;
        PeluAU.OpenAccompaniment(ison);
    }

    public void MetronomeOnValueChanged(bool ison)
    {
        SongSettings.Metronome.IsOn = ison;
        PeluAU.OpenMetronome(ison);
        Logger.Log(LogTag, ison ? "节拍器开启！！！" : "节拍器关闭！！！");
    }

    public void CountDownChange(bool ison) => SongSettings.CountDown.IsOn = ison;

    public void HidTabToggle(bool ison)
    {
        SongSettings.SheetToolsHidden.IsOn = ison;
        var delay = ison && toggle.IsOn ? PauseBeforeHiding : 0;
        if (ison)
            toggle.IsOn = false;
        CancelDelayed();
        After(delay, () => ShowTools(!ison));
    }

    Toggle Switch(string name) => Node.Require<Toggle>(name);

    void RestoreSettings(MusicXML score)
    {
        Switch("_accompanyToggle").IsOn = SongSettings.Accompaniment.IsOn;
        Switch("_metronomeToggle").IsOn = SongSettings.Metronome.IsOn;
        AccompanyOnValueChanged(SongSettings.Accompaniment.IsOn);
        Switch(CountDownSwitch).IsOn = SongSettings.CountDown.IsOn;
        Switch("hidTabToggle").IsOn = SongSettings.SheetToolsHidden.IsOn;
        Node.Require<Text>("Metre").Value = StrRes.Format("301121", score.beats, score.beatType);
        var speed = Node.GetBelow<AdjustSpeed>()!;
        speed.init(score.per_minute);
        speed.InitSpeedSlider();
    }

    void SlideSettings(float y) => Node["dropDown/bg"].TweenY(y, SlideSeconds);

    void ShowTools(bool areShown)
    {
        foreach (var tool in new[] { "ChangeColor", "_BackBtn", "PlayMenu", "favoriteToggle" })
            Node[tool].Active = areShown;
        tabView.timeLineRtf.Active = areShown;
        Node["SongName"].TweenX(areShown ? 0 : -Node["SongName"].Width, SlideSeconds);
        Node["SongName/Name"].Active = Node["SongName/Metre"].Active = areShown;
        SlideSettings(areShown ? 0 : 2 * SettingsAwayY);
    }
}
