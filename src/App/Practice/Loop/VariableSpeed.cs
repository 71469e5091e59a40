using System.Collections;
using System.Globalization;

namespace Vesk.App.Practice;

/// <summary>The slider of Practice mode that sets the song between half speed and full speed.</summary>
public sealed class VariableSpeed : Component
{
    /// <summary>Up to this value the handle would cover the caption.</summary>
    const float CaptionRoom = 0.56f;

    static readonly Color blueColor = Color.FromBytes(38, 54, 116);
    static readonly Color yellowColor = Color.FromBytes(243, 198, 65);

    PracticeManager manager = null!;
    Slider speedSlider = null!;
    Node backGround2 = null!;
    Image handleBgImage = null!;
    Text bpmValueText = null!;
    Text percentText = null!;
    Node speedTextTf = null!;
    float bgWidth;
    float sliderValue;

    float Step => MathF.Round(speedSlider.Value * 100);

    float ExactSpeed => SongSettings.SpeedAt(speedSlider.Value);

    float SteppedSpeed => SongSettings.SpeedAt(Step / 100);

    public void OnValueChange()
    {
        ShowValue();
        TallyoSender.Send_Click($"{SongLogs.ClickContext}-速度调整");
    }

    public void OnPointerDown()
    {
        handleBgImage.Color = yellowColor;
        bpmValueText.Color = blueColor;
        sliderValue = Step;
    }

    public void OnpointerUp()
    {
        handleBgImage.Color = blueColor;
        bpmValueText.Color = Color.White;
        if (Step == sliderValue)
            return;
        manager.Logs.LogAction($"adjustSpeed-{ExactSpeed.ToString("G7", CultureInfo.InvariantCulture)}");
        manager.AdjustSpeed(SteppedSpeed);
        SongSettings.SpeedShare = speedSlider.Value;
    }

    public IEnumerator DelayStart()
    {
        yield return Wait.Seconds(0.01);
        Apply(SongSettings.DefaultSpeedShare);
    }

    protected override void OnCreate()
    {
        manager = Node.GetAbove<PracticeManager>()!;
        speedSlider = Node.Require<Slider>("_SpeedSlider");
        backGround2 = Node["Background2"];
        handleBgImage = Node.Require<Image>("_bg");
        bpmValueText = Node.Require<Text>("_bpmValue");
        percentText = Node.Require<Text>("Percent");
        speedTextTf = Node["_speedText"];
        bgWidth = backGround2.Width;
        var trigger = speedSlider.Node.Require<UIDragEvent>();
        trigger.SetPressDownEvent(OnPointerDown);
        trigger.SetPressUpEvent(OnpointerUp);
    }

    protected override void OnEnable() => Apply(SongSettings.SpeedShare);

    void Apply(float value)
    {
        speedSlider.Value = value;
        ShowValue();
        manager.AdjustSpeed(SteppedSpeed);
    }

    void ShowValue()
    {
        backGround2.SizeDelta = backGround2.SizeDelta with { X = bgWidth * (1 - speedSlider.Value) };
        bpmValueText.Value = $"{MathF.Round(ExactSpeed * (manager.Score?.per_minute ?? 0))}";
        percentText.Value = $"{MathF.Round(ExactSpeed * 100)}%";
        speedTextTf.Active = speedSlider.Value > CaptionRoom;
    }
}
