namespace Vesk.App.Worlds;

/// <summary>Lets the record slip out of its sleeve a little while the pointer is on its card.</summary>
public sealed class RecordPeek : Component, IPointerEnterHandler, IPointerExitHandler
{
    const float Way = 16;
    const float Seconds = 0.12f;

    Pose record = null!;
    bool isPointedAt;

    public void OnPointerEnter(PointerEvent e) => isPointedAt = true;

    public void OnPointerExit(PointerEvent e) => isPointedAt = false;

    protected override void OnCreate() => record = Node["Record"].GetOrAdd<Pose>();

    protected override void Update()
    {
        var goal = isPointedAt ? Way : 0;
        var step = Way * Clock.DeltaTime / Seconds;
        record.Shift = new(Math.Clamp(goal, record.Shift.X - step, record.Shift.X + step), 0);
    }
}
