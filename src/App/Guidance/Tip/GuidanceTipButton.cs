namespace Vesk.App.Guidance;

/// <summary>A button of the tip. It doesn't sink: while it is pressed, its turning ornament stands still.</summary>
public sealed class GuidanceTipButton : Button
{
    public VeskRotate? veskRotate;

    public override void OnPointerDown(PointerEvent e)
    {
        if (IsInteractable)
            veskRotate?.SetRotate(false);
    }

    public override void OnPointerUp(PointerEvent e) => veskRotate?.SetRotate(true);
}
