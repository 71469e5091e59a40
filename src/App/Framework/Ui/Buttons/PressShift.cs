namespace Vesk.App.Framework;

/// <summary>Moves a button while it is held, and lets it go back.</summary>
public sealed class PressShift : Pose, IPointerDownHandler, IPointerUpHandler
{
    const float Seconds = 0.05f;

    /// <summary>How far it goes, in its parent's units.</summary>
    public Vector2 by;

    bool isHeld;
    float share;

    public void OnPointerDown(PointerEvent e) => isHeld = Node.Get<Button>() is { Interactable: true };

    public void OnPointerUp(PointerEvent e) => isHeld = false;

    // A button that is hidden while held never hears the release.
    protected override void OnDisable() => isHeld = false;

    protected override void Update()
    {
        share = Math.Clamp(share + (isHeld ? 1 : -1) * Clock.DeltaTime / Seconds, 0, 1);
        Shift = by * share;
    }
}
