namespace Vesk.App.Framework;

/// <summary>Bobs until it is first touched.</summary>
public sealed class Beckoning : Idle, IPointerDownHandler
{
    public Beckoning() => motion = Motion.Bob;

    public void OnPointerDown(PointerEvent e) => Enabled = false;
}
