/*
 * Couples a slider to the speed of the tablature panel and to the share kept in SongSettings. Call
 * init before InitSpeedSlider, because OnValueChange multiplies by tempo, which is 0 until then.
 * OnValueChange alters only the number shown; OnpointerUp stores the share and lets Apply pass the
 * speed on.
 */
using Vesk.App.Practice;

namespace Vesk.App.Notation;

/// <summary>The sheet's speed slider, from half to full speed. Its knob shows the tempo; the track follows on release.</summary>
public sealed class AdjustSpeed : Component, IPointerDownHandler, IPointerUpHandler
{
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
        speedSlider.Value = SongSettings.SpeedShare;
        OnValueChange();
        Apply();
    }

    public void OnValueChange() => bpmValueText.Value = $"{MathF.Round(SongSettings.SpeedAt(speedSlider.Value) * tempo)}";

    public void OnPointerDown(PointerEvent e)
    {
        handleBgImage.Color = yellowColor;
        bpmValueText.Color = blueColor;
    }

    public void OnPointerUp(PointerEvent e) => OnpointerUp();

    public void OnpointerUp()
    {
        handleBgImage.Color = blueColor;
        bpmValueText.Color = Color.White;
        SongSettings.SpeedShare = speedSlider.Value;
        // Whole hundredths are compared, so a move from 0.73 to 0.734 does not adjust the panel
        // again.
        if (Hundredths != sliderValue)
            Apply();
    }

    void Apply()
    {
        sliderValue = Hundredths;
        // The division must be in floats; in whole numbers each value below 100 would give 0.
        tablaturePanel.AdjustSpeed(SongSettings.SpeedAt(sliderValue / 100f));
    }
}
