/*
 * Moves a slider from 0 towards the target of StartMove, by speed times the frame time. An
 * overshoot is set back in the same Update: in steps of 0.1, a target of 0.25 shows 0.1, 0.2,
 * 0.25.
 */
namespace Vesk.App.Social;

/// <summary>A slider that fills up to its target.</summary>
public sealed class ProfileSlider : Component
{
    /// <summary>In the slider's units per second.</summary>
    public float speed = 1;

    Slider slider = null!;
    bool isStart;
    float maxValue;

    public void StartMove(float maxValue)
    {
        this.maxValue = maxValue;
        isStart = true;
    }

    protected override void OnCreate()
    {
        slider = Node.Require<Slider>();
        slider.Value = 0;
    }

    protected override void Update()
    {
        if (isStart && slider.Value < maxValue)
            slider.Value += speed * Clock.DeltaTime;
        if (slider.Value > maxValue)
        {
            slider.Value = maxValue;
            isStart = false;
        }
    }
}
