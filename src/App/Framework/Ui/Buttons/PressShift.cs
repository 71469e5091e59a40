namespace Vesk.App.Framework;

/// <summary>Moves a button while it is held, or a toggle while it is on, and lets it go back.</summary>
public sealed class PressShift : Pose, IPointerDownHandler, IPointerUpHandler
{
    /// <summary>How far it goes, in its parent's units.</summary>
    public Vector2 by;

    public float seconds = 0.05f;

    Toggle? toggle;
    bool isHeld;
    float share;

    public void OnPointerDown(PointerEvent e) => isHeld = Node.Get<Button>() is { Interactable: true };

    public void OnPointerUp(PointerEvent e) => isHeld = false;

    protected override void OnCreate() => toggle = Node.Get<Toggle>();

    // A button that is hidden while held never hears the release.
    protected override void OnDisable() => isHeld = false;

    protected override void Update()
    {
        var goesOut = isHeld || toggle is { IsOn: true };
        share = Math.Clamp(share + (goesOut ? 1 : -1) * Clock.DeltaTime / seconds, 0, 1);
        Shift = by * share;
    }
}
