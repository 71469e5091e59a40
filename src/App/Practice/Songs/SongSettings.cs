using System.Globalization;

namespace Vesk.App.Practice;

/// <summary>What the learner has set for practising. The practice screen and the sheet share it.</summary>
public static class SongSettings
{
    public const float DefaultSpeedShare = 0.6f;

    const string SpeedKey = "VariableSpeedValue";

    public static readonly StoredSwitch Accompaniment = new("accompanyToggle", Default: true);
    public static readonly StoredSwitch Metronome = new("metronomeToggle", Default: false);
    public static readonly StoredSwitch CountDown = new("CountDown", Default: true);
    public static readonly StoredSwitch NoteNames = new("NoteNameToggle", Default: false);
    public static readonly StoredSwitch SheetToolsHidden = new("HidToggleState", Default: false);

    /// <summary>The names of all of these, and of those that the keyboard's songs keep for themselves.</summary>
    public static string[] Keys =>
    [
        SpeedKey, Accompaniment.Key, Metronome.Key, CountDown.Key, NoteNames.Key, SheetToolsHidden.Key,
        "KeyboardSpeedSteps", "KeyboardMetronome",
    ];

    /// <summary>Where the speed slider stands, from 0 to 1.</summary>
    public static float SpeedShare
    {
        get
        {
            var share = StoredSettings.GetFloat(SpeedKey, float.NaN);
            return float.IsFinite(share) ? share : DefaultSpeedShare;
        }
        set => StoredSettings.SetString(SpeedKey, value.ToString("G7", CultureInfo.InvariantCulture));
    }

    /// <summary>The slider spans half speed to full speed.</summary>
    public static float SpeedAt(float share) => 0.5f + 0.5f * share;
}
