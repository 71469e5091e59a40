using System.Numerics;

namespace Vesk.Scene;

/// <summary>Moves content that is larger than its viewport: by drag, by fling and by wheel.</summary>
public class ScrollView : Component, IBeginDragHandler, IDragHandler, IEndDragHandler, IScrollHandler
{
    const float SpringSeconds = 0.1f;
    const float RubberStiffness = 0.55f;
    const float SlowestSpeed = 1;
    const float SpeedFollowRate = 15;
    const float Near = 0.05f;

    // A press on content that moves faster than this catches it, and clicks nothing.
    const float CatchSpeed = 300;

    int? draggingId;
    Vector2 pointerAtGrab;
    Vector2 contentAtGrab;
    WheelTravel wheel;
    Vector2 lastPosition;
    Vector2 lastRange;

    public Node? Content { get; set; }

    /// <summary>What the content is seen through; without one, this object.</summary>
    public Node? Viewport { get; set; }

    public bool Horizontal { get; set; }

    public bool Vertical { get; set; } = true;

    /// <summary>Whether the content can be pulled beyond its ends, to spring back.</summary>
    public bool Elastic { get; set; } = true;

    public bool Inertia { get; set; } = true;

    /// <summary>The share of a fling's speed that is left after a second.</summary>
    public float DecelerationRate { get; set; } = 0.135f;

    /// <summary>Units for each notch of the wheel.</summary>
    public float WheelStep { get; set; } = 140;

    /// <summary>Shows within its parent which part of the content is in view.</summary>
    public Node? Scrollbar { get; set; }

    [NotCopied]
    public Vector2 Velocity { get; set; }

    public bool IsDragging => draggingId is not null;

    /// <summary>0,0 when the lower left of the content is in view, 1,1 for the upper right.</summary>
    [NotCopied]
    public Vector2 NormalizedPosition
    {
        get => new(Share(0), Share(1));
        set => (HorizontalPosition, VerticalPosition) = (value.X, value.Y);
    }

    [NotCopied]
    public float HorizontalPosition { get => Share(0); set => SetShare(0, value); }

    /// <summary>1 at the top.</summary>
    [NotCopied]
    public float VerticalPosition { get => Share(1); set => SetShare(1, value); }

    /// <summary>Reports the normalised position once in each frame in which it changed, whoever moved the content.</summary>
    public Signal<Vector2> OnValueChanged { get; } = new();

    Vector2 FreeAxes => new(Horizontal ? 1 : 0, Vertical ? 1 : 0);

    // Both rectangles are in the space of the content's parent, in which the content moves.
    Rect View => InContentSpace(Viewport ?? Node);

    Rect Extent
    {
        get
        {
            var content = InContentSpace(Content!);
            var view = View;
            var lacking = Vector2.Max(view.Size - content.Size, default);
            return new Rect(content.Min - lacking * Content!.Pivot, content.Size + lacking);
        }
    }

    public void StopMovement()
    {
        Velocity = default;
        wheel = default;
    }

    public void OnDragPossible(PointerEvent e)
    {
        if (Velocity.Length() > CatchSpeed && Content is not null && Overshoot(default) == default)
            e.CancelClick();
        StopMovement();
    }

    public bool WantsDrag(PointerEvent e)
    {
        var way = Vector2.Abs(e.Position - e.PressPosition);
        return way.X > way.Y ? Horizontal : Vertical;
    }

    public void OnBeginDrag(PointerEvent e)
    {
        if (Content?.Parent is not { } space || IsDragging)
            return;
        StopMovement();
        draggingId = e.Id;
        pointerAtGrab = e.PositionIn(space) - e.DeltaIn(space);
        contentAtGrab = Content.AnchoredPosition;
    }

    public void OnDrag(PointerEvent e)
    {
        if (e.Id != draggingId || Content?.Parent is not { } space)
            return;
        var move = (contentAtGrab + e.PositionIn(space) - pointerAtGrab - Content.AnchoredPosition) * FreeAxes;
        var beyond = Overshoot(move);
        var give = Elastic ? new Vector2(Rubber(beyond.X, View.Width), Rubber(beyond.Y, View.Height)) : default;
        Content.AnchoredPosition += move - beyond + give;
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (e.Id == draggingId)
            draggingId = null;
    }

    public void OnScroll(PointerEvent e)
    {
        // Most wheels only turn one way, which a sideways strip takes as its own.
        var notches = Vertical ? -e.Scroll : new Vector2(e.Scroll.Y - e.Scroll.X, 0);
        Velocity = default;
        wheel.Rest += notches * FreeAxes * WheelStep;
    }

    protected override void OnStart() => lastPosition = Content?.AnchoredPosition ?? default;

    protected override void OnDisable()
    {
        draggingId = null;
        StopMovement();
    }

    protected internal override void LateUpdate()
    {
        if (Content?.Parent is null || Clock.DeltaTime <= 0)
            return;
        Layout.Update(Content);
        if (IsDragging)
        {
            var speed = (Content.AnchoredPosition - lastPosition) / Clock.RealDeltaTime;
            Velocity = Inertia ? Vector2.Lerp(Velocity, speed, 1 - MathF.Exp(-SpeedFollowRate * Clock.RealDeltaTime)) : default;
        }
        else
        {
            TurnWheel(Content);
            Glide(Content);
        }
        ReportChange(Content);
    }

    void TurnWheel(Node content)
    {
        if (wheel.Rest == default)
            return;
        wheel.Rest -= Overshoot(wheel.Rest);
        content.AnchoredPosition += wheel.Step(Clock.DeltaTime);
    }

    void Glide(Node content)
    {
        var beyond = Overshoot(default);
        var velocity = Velocity * FreeAxes;
        var move = Vector2.Zero;
        for (var axis = 0; axis < 2; axis++)
        {
            var speed = velocity[axis];
            if (Elastic && Math.Abs(beyond[axis]) > Near)
            {
                move[axis] = Smooth.Damp(0, -beyond[axis], ref speed, SpringSeconds, Clock.DeltaTime);
            }
            else
            {
                var glides = Inertia && beyond[axis] == 0 && Math.Abs(speed) >= SlowestSpeed;
                speed = glides ? speed * MathF.Pow(DecelerationRate, Clock.DeltaTime) : 0;
                move[axis] = speed * Clock.DeltaTime - beyond[axis];
            }
            velocity[axis] = speed;
        }
        var excess = Elastic ? default : Overshoot(move);
        if (excess != default)
        {
            move -= excess;
            velocity = default;
        }
        Velocity = velocity;
        content.AnchoredPosition += move;
    }

    void ReportChange(Node content)
    {
        var range = Extent.Size - View.Size;
        if (content.AnchoredPosition == lastPosition && Vector2.Distance(range, lastRange) < Near)
            return;
        lastPosition = content.AnchoredPosition;
        lastRange = range;
        if (Scrollbar is not null)
        {
            var axis = Vertical ? 1 : 0;
            var shown = View.Size[axis] / Math.Max(Extent.Size[axis], Near);
            var start = Share(axis) * (1 - shown);
            Scrollbar.SetAnchors(axis, Math.Clamp(start, 0, 1), Math.Clamp(start + shown, 0, 1));
        }
        OnValueChanged.Raise(this, NormalizedPosition);
    }

    /// <summary>How far the content would be beyond its ends after a move.</summary>
    Vector2 Overshoot(Vector2 move)
    {
        var extent = Extent;
        var view = View;
        var low = extent.Min + move - view.Min;
        var high = extent.Max + move - view.Max;
        var beyond = (Vector2.Max(low, default) + Vector2.Min(high, default)) * FreeAxes;

        // What is left over from rounding must not keep the content trembling.
        return beyond.LengthSquared() < 1e-5f ? default : beyond;
    }

    float Share(int axis)
    {
        if (Content?.Parent is null)
            return axis;
        var range = Extent.Size[axis] - View.Size[axis];
        return range < Near ? axis : MathF.Round((View.Min[axis] - Extent.Min[axis]) / range, 5);
    }

    void SetShare(int axis, float share)
    {
        if (Content?.Parent is null)
            return;
        Layout.Update(Content);
        StopMovement();
        var move = View.Min[axis] - Extent.Min[axis] - share * (Extent.Size[axis] - View.Size[axis]);
        Content.AnchoredPosition += Vector2.Zero.WithElement(axis, move);
    }

    Rect InContentSpace(Node node)
    {
        var space = Content!.Parent!;
        if (node == space)
            return node.Rect;
        if (node.Parent == space)
            return new Rect(node.LocalPosition + node.Rect.Min * node.Scale, node.Size * node.Scale);
        return Rect.Between(space.ToLocal(node.ToWorld(node.Rect.Min)), space.ToLocal(node.ToWorld(node.Rect.Max)));
    }

    static float Rubber(float pull, float length) =>
        length <= 0 ? 0 : pull * RubberStiffness * length / (Math.Abs(pull) * RubberStiffness + length);
}
