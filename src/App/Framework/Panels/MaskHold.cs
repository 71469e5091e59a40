namespace Vesk.App.Framework;

/// <summary>Keeps the app's mask raised while it exists: an animation that dies with its screen locks nothing.</summary>
sealed class MaskHold : Component
{
    protected override void OnCreate() => CanvasManager.instance.SetUIMask(true);

    protected override void OnDestroy() => Stage.Live<CanvasManager>()?.SetUIMask(false);
}
