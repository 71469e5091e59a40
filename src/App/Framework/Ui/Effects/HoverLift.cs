namespace Vesk.App.Framework;

/// <summary>Lets its object rise while the pointer is on it, and whoever is on it sway to the beat.</summary>
public sealed class HoverLift : Pose, IPointerEnterHandler, IPointerExitHandler
{
    const float Height = 12;
    const float Seconds = 0.12f;

    public Idle? dancer;

    bool isPointedAt;

    public void OnPointerEnter(PointerEvent e) => SetPointedAt(true);

    public void OnPointerExit(PointerEvent e) => SetPointedAt(false);

    protected override void Update()
    {
        var goal = isPointedAt ? Height : 0;
        var step = Height * Clock.DeltaTime / Seconds;
        Shift = new(0, Math.Clamp(goal, Shift.Y - step, Shift.Y + step));
    }

    void SetPointedAt(bool value)
    {
        isPointedAt = value;
        dancer?.Enabled = value;
    }
}
