namespace Vesk.App.Framework;

/// <summary>Shrinks a held button by a factor of its own, and keeps a disabled one at its resting size.</summary>
public class ButtonScaleWithSize : PressScale
{
    public float duration = 0.1f;

    protected override float PressSeconds => duration;

    protected override float ReleaseSeconds => duration;

    protected override void Update()
    {
        if (!IsUsable)
            Rest();
    }
}
