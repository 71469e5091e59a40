using System.Numerics;

namespace Vesk.Scene;

/// <summary>One touch from its press to its release, or the hovering mouse. Positions are pixels from the lower left.</summary>
public sealed class PointerEvent
{
    readonly Screen screen;

    internal PointerEvent(Screen screen, int id)
    {
        this.screen = screen;
        Id = id;
    }

    public int Id { get; }

    public Vector2 Position { get; internal set; }

    public Vector2 PressPosition { get; internal set; }

    /// <summary>The movement in this frame.</summary>
    public Vector2 Delta { get; internal set; }

    public Vector2 WorldPosition => screen.ToWorld(Position);

    /// <summary>The movement in canvas units, which are the same in a window of any size.</summary>
    public Vector2 WorldDelta => WorldPosition - screen.ToWorld(Position - Delta);

    /// <summary>The wheel's notches: y away from the user, x to the right.</summary>
    public Vector2 Scroll { get; internal set; }

    /// <summary>The object that was under the pointer when it went down.</summary>
    public Node? Hit { get; internal set; }

    /// <summary>2 for the second press of a double click.</summary>
    public int ClickCount { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>During this press something was moved by its finger, another one or the wheel.</summary>
    internal bool SawDrag { get; set; }

    /// <summary>Set on pointer down by what follows the pointer from its first pixel.</summary>
    public bool DragsAtOnce { get; set; }

    /// <summary>The press came too soon to be meant, so that nothing hears of it unless it goes on as a drag.</summary>
    internal bool IsSpared { get; set; }

    internal Node? UpTarget { get; set; }

    internal Node? ClickTarget { get; set; }

    internal Node? DragTarget { get; set; }

    internal Node? HoverTarget { get; set; }

    /// <summary>Called on pointer down by what the press only stops.</summary>
    public void CancelClick() => ClickTarget = null;

    /// <summary>The pointer in a node's own space.</summary>
    public Vector2 PositionIn(Node node) => node.ToLocal(WorldPosition);

    public Vector2 DeltaIn(Node node) => PositionIn(node) - node.ToLocal(WorldPosition - WorldDelta);
}
