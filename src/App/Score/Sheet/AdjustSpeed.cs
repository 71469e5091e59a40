/*
 * Turns the slider's position into a playing speed for the tablature panel and keeps it in the
 * settings. Call init before InitSpeedSlider, since the number on the knob is worked out from the
 * tempo. A drag changes only that number; the release stores the position and hands the speed on.
 */
using System.Globalization;

namespace Vesk.App.Score;

/// <summary>The sheet's speed slider, from half to full speed. Its knob shows the tempo; the track follows on release.</summary>
public sealed class AdjustSpeed : Component, IPointerDownHandler, IPointerUpHandler
{
    const string StoredKey = "VariableSpeedValue";
    const float DefaultValue = 0.6f;

    public TablaturePanel tablaturePanel = null!;
    public Slider speedSlider = null!;
    public Image handleBgImage = null!;
    public Text bpmValueText = null!;

    readonly Color blueColor = Color.Rgb(0x263674), yellowColor = Color.Rgb(0xF3C641);
    int tempo;
    int sliderValue;

    int Hundredths => (int)MathF.Round(100 * speedSlider.Value);

    public void init(int bpm)
    {
        tempo = bpm;
        bpmValueText.Value = $"{bpm}";
    }

    public void InitSpeedSlider()
    {
        var isStored = float.TryParse(StoredSettings.GetString(StoredKey, ""), CultureInfo.InvariantCulture, out var stored);
        speedSlider.Value = isStored ? stored : DefaultValue;
        OnValueChange();
        Apply();
    }

    /// <summary>
    /// A slider at 0.6 means 0.8 of the tempo, so 120 is shown as 96.
    /// </summary>
    public void OnValueChange() => bpmValueText.Value = $"{MathF.Round((0.5f * speedSlider.Value + 0.5f) * tempo)}";

    public void OnPointerDown(PointerEvent e) => (handleBgImage.Color, bpmValueText.Color) = (yellowColor, blueColor);

    public void OnPointerUp(PointerEvent e) => OnpointerUp();

    public void OnpointerUp()
    {
        (handleBgImage.Color, bpmValueText.Color) = (blueColor, Color.White);
        StoredSettings.SetString(StoredKey, speedSlider.Value.ToString(CultureInfo.InvariantCulture));
        // Comparing whole hundredths leaves the track alone when the knob ends up practically
        // where it was.
        if (Hundredths != sliderValue)
            Apply();
    }

    void Apply()
    {
        sliderValue = Hundredths;
        // The same mapping as on the knob, in hundredths: 60 gives 0.5 + 0.3 = 0.8.
        tablaturePanel.AdjustSpeed(0.5f + sliderValue * 0.005f);
    }
}
