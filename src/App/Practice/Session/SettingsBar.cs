/*
 * Applies the learner's switches for accompaniment, metronome, count-down and note names. The
 * first three handlers store the choice in SongSettings and pass it on at once, to the engine or
 * to SongCountDown. OnModeSwitched reads the stored choices back whenever the mode is set, while a
 * toggle message from the play button slides the bar in or out.
 */
namespace Vesk.App.Practice;

/// <summary>The bar with the switches of the Practice mode, which slides in while the song is paused.</summary>
public sealed class SettingsBar : SongPart
{
    const float DropDownHiddenY = 119.3f;
    const float DropDownSeconds = 0.35f;

    Node dropDownBG => Node["Right/dropDown/bg"];

    /// <summary>Slides the bar in or out.</summary>
    public void SetSpecialToggleActive(bool show)
    {
        // During a screen recording the bar stays where it is.
        if (!Song.isScreenRecording)
            dropDownBG.TweenY(show ? 0 : DropDownHiddenY, DropDownSeconds);
    }

    public void AccompanyOnValueChanged(bool isOn)
    {
        SendSwitchLog("accompaniment", isOn);
        SongSettings.Accompaniment.IsOn = isOn;
        SelectAccompanyPlayOrPause(isOn);
    }

    public void MetronomeOnValueChanged(bool isOn)
    {
        SendSwitchLog("metronome", isOn);
        SongSettings.Metronome.IsOn = isOn;
        SelectMetronomePlayOrPause(isOn);
    }

    public void OnValueChangeCountDown(bool isOn)
    {
        SongSettings.CountDown.IsOn = Song.CountDown.isCountDown = isOn;
        if (isOn || !Song.CountDown.IsShown)
            return;

        // Without a new decision the song would wait for a count-down that never ends.
        Song.CountDown.ResetCountDown();
        // The switch is already off here, so in the Practice mode the next Decide finds no
        // count-down wanted and resumes the song directly.
        Song.CountDown.Enter();
    }

    public void SelectAccompanyPlayOrPause(bool on) => PeluAU.OpenAccompaniment(on);

    public void SelectMetronomePlayOrPause(bool on) => PeluAU.OpenMetronome(on);

    public void OnClickNoteNameToggle()
    {
        Song.tablatureVC.SetIsShowNoteName();
        ShowNoteNameMarks();
    }

    public override void OnModeSwitched(bool isPerformance)
    {
        // A slide still running would go on moving the bar after its position is set below.
        dropDownBG.KillTweens();
        dropDownBG.Y = DropDownHiddenY;
        Switch("countDownToggle", Song.CountDown.isCountDown = SongSettings.CountDown.IsOn);
        ShowNoteNameMarks();
        if (isPerformance)
        {
            // A performance has fixed sound, accompaniment on and metronome off. SongSettings is
            // left untouched, so the learner's own choices return with the Practice mode.
            SelectAccompanyPlayOrPause(true);
            SelectMetronomePlayOrPause(false);
            return;
        }
        Switch("_accompanyToggle", SongSettings.Accompaniment.IsOn);
        Switch("_metronomeToggle", SongSettings.Metronome.IsOn);
        SelectAccompanyPlayOrPause(SongSettings.Accompaniment.IsOn);
        SelectMetronomePlayOrPause(SongSettings.Metronome.IsOn);
    }

    /// <summary>
    /// The message carries the play toggle's value: true means playing, which hides the bar.
    /// </summary>
    protected override void OnCreate() => Listen<ToggleValueChangeMessage>(toggle => SetSpecialToggleActive(!toggle.isValue));

    static void SendSwitchLog(string name, bool isOn) =>
        new LogRequest(SongLogs.ActionLog).set("action", $"{name}-{(isOn ? "on" : "off")}").send();

    void Switch(string name, bool isOn) => dropDownBG.Require<Toggle>(name).IsOn = isOn;

    void ShowNoteNameMarks()
    {
        // Both note-name toggles, inside the bar and beside it, must have their mark as the second
        // child.
        var isOn = Song.tablatureVC.isShowNoteName;
        Node["Right/_noteNameToggle"].Children[1].Active = dropDownBG["_noteNameToggle"].Children[1].Active = isOn;
        dropDownBG["_noteNameToggle"].Require<Text>("Caption").Value = StrRes.GetText(isOn ? "301102" : "301101");
    }
}
