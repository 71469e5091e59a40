namespace Vesk.App.Guidance;

/// <summary>A circle for the templates of script panels, which pulses by itself for as long as it is shown.</summary>
public sealed class GuideCircleMusicality : VeskElement
{
    static readonly CirclePulse Pulse = new(240, 320, 60, 75);

    public AudioClip? clip;

    protected override void OnEnable() => StartRoutine(Pulse.Run(Node, Node["Image"], clip, () => (1, 1)));
}
