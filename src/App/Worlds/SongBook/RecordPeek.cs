namespace Vesk.App.Worlds;

/// <summary>Lets the record slip out of its sleeve a little while the pointer is on its card.</summary>
public sealed class RecordPeek : Component, IPointerEnterHandler, IPointerExitHandler
{
    public const float SecondsIn = 0.15f;

    const float Way = 16;
    const float Seconds = 0.12f;
    const float SecondsOut = 0.25f;

    /// <summary>The part of the record that looks out of the sleeve.</summary>
    const float Outside = 0.3f;

    Pose record = null!;
    bool isPointedAt;
    float slipped;
    float inside;

    public void OnPointerEnter(PointerEvent e) => isPointedAt = true;

    public void OnPointerExit(PointerEvent e) => isPointedAt = false;

    /// <summary>The whole record disappears in its sleeve.</summary>
    public void SlideIn() => Node.TweenValue(inside, 1, SecondsIn, share => inside = share);

    public void SlideOut(float delay)
    {
        inside = 1;
        Node.TweenValue(1, 0, SecondsOut, share => inside = share).Ease(Ease.OutBack).Delay(delay);
    }

    protected override void OnCreate() => record = Node["Record"].GetOrAdd<Pose>();

    protected override void Update()
    {
        var goal = isPointedAt ? Way : 0;
        var step = Way * Clock.DeltaTime / Seconds;
        slipped = Math.Clamp(goal, slipped - step, slipped + step);
        record.Shift = new(slipped - inside * Outside * record.Node.Width, 0);
    }
}
