namespace Vesk.App.Framework;

/// <summary>A sound effect that somebody waits for: switched off it is silent, but no shorter.</summary>
public sealed class EffectSource : AudioSource
{
    protected override void OnEnable()
    {
        Update();
        base.OnEnable();
    }

    protected override void Update() => Mute = AudioManager.Instance is { SFXMute: true };
}
