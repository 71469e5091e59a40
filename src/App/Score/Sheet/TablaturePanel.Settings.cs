/*
 * Stores each switch of the bar when it changes and passes it on to the player or to the tools on
 * screen. RestoreSettings reads the same keys back once the score is known, with a default for
 * each, and then starts the speed slider with the score's tempo. ShowTools moves all tools in or
 * out together.
 */
namespace Vesk.App.Score;

// The switches of the bar, and putting all tools away.
public sealed partial class TablaturePanel
{
    const string CountDownSwitch = "countDownToggle";
    const float SettingsAwayY = 140;
    const float SlideSeconds = 0.35f;

    /// <summary>Time for the bar to come back after a pause, before it is put away with the rest.</summary>
    const float PauseBeforeHiding = 0.45f;

    public void AccompanyOnValueChanged(bool ison)
    {
        Store("accompanyToggle", ison);
        PeluAU.OpenAccompaniment(ison);
    }

    public void MetronomeOnValueChanged(bool ison)
    {
        Store("metronomeToggle", ison);
        PeluAU.OpenMetronome(ison);
    }

    public void CountDownChange(bool ison) => Store("CountDown", ison);

    public void HidTabToggle(bool ison)
    {
        Store("HidToggleState", ison);
        // Has to be read before the toggle is turned off below. Hiding with the bar open waits
        // 0.45 seconds; otherwise the tools move at once.
        var delay = ison && toggle.IsOn ? PauseBeforeHiding : 0;
        if (ison)
            toggle.IsOn = false;
        // Drops a hiding that is still pending, so switching on and off quickly doesn't put the
        // tools away afterwards.
        CancelDelayed();
        After(delay, () => ShowTools(!ison));
    }

    static void Store(string key, bool isOn) => StoredSettings.SetString(key, isOn.ToString());

    /// <summary>
    /// The fallback covers both a key never stored and a text that is no boolean.
    /// </summary>
    static bool IsStoredOn(string key, bool fallback) => bool.TryParse(StoredSettings.GetString(key, ""), out var isOn) ? isOn : fallback;

    Toggle Switch(string name) => Node.Require<Toggle>(name);

    void RestoreSettings(MusicXML score)
    {
        Switch("_accompanyToggle").IsOn = IsStoredOn("accompanyToggle", true);
        Switch("_metronomeToggle").IsOn = IsStoredOn("metronomeToggle", false);
        Switch(CountDownSwitch).IsOn = IsStoredOn("CountDown", true);
        Switch("hidTabToggle").IsOn = IsStoredOn("HidToggleState", false);
        Node.Require<Text>("Metre").Value = $"{score.beats}/{score.beatType}";
        var speed = Node.GetBelow<AdjustSpeed>()!;
        speed.init(score.per_minute);
        speed.InitSpeedSlider();
    }

    void SlideSettings(float y) => Node["dropDown/bg"].TweenY(y, SlideSeconds);

    void ShowTools(bool areShown)
    {
        foreach (var tool in (string[])["ChangeColor", "_BackBtn", "PlayMenu", "favoriteToggle"])
            Node[tool].Active = areShown;
        tabView.timeLineRtf.Active = areShown;
        Node["SongName"].TweenX(areShown ? 0 : -Node["SongName"].Width, SlideSeconds);
        // The bar rests at 0 when shown and at 2 * 140 = 280 when put away.
        SlideSettings(areShown ? 0 : 2 * SettingsAwayY);
    }
}
