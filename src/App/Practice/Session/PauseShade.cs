namespace Vesk.App.Practice;

/// <summary>Dims the roll while the song stands still, so that the menu and the count-down stand out.</summary>
public sealed class PauseShade : Component
{
    const float FadePerSecond = 2.5f;

    public PracticeManager manager = null!;
    public float paused = 0.34f;
    public float counting = 0.5f;

    Image shade = null!;

    protected override void OnCreate() => shade = Node.Require<Image>();

    protected override void LateUpdate()
    {
        var wanted = manager.CountDown.IsShown ? counting : manager.playToggle.IsOn ? 0 : paused;
        var step = FadePerSecond * Clock.DeltaTime;
        shade.Color = shade.Color.WithAlpha(Math.Clamp(wanted, shade.Color.A - step, shade.Color.A + step));
        shade.Enabled = shade.Color.A > 0;
    }
}
