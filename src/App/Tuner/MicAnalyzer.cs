namespace Vesk.App.Tuner;

/// <summary>Keeps the display awake while both hands are on the instrument. The music engine reads the microphone.</summary>
public sealed class MicAnalyzer : Component
{
    protected override void OnEnable() => Stage.TryGet<IDisplayPower>()?.KeepAwake = true;

    protected override void OnDisable() => Stage.TryGet<IDisplayPower>()?.KeepAwake = false;
}
