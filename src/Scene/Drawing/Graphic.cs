using System.Numerics;

namespace Vesk.Scene;

/// <summary>Something that is drawn in its object's rectangle and can be hit by the pointer.</summary>
public abstract class Graphic : Component
{
    public Color Color { get; set; } = Color.White;

    /// <summary>Whether the pointer stops here, even when nothing can be seen.</summary>
    public bool CatchesPointer { get; set; } = true;

    /// <summary>All that drawing may touch, in local units; the graphic is skipped when this is out of view.</summary>
    protected internal virtual Rect Bounds => Node.Rect;

    protected internal virtual bool IsInvisible => Color.A <= 0;

    /// <summary>Shown in place of the colour while a control is in a state that asks for it.</summary>
    internal Color? StateColor { get; set; }

    protected Color ShownColor => StateColor?.WithAlpha(Color.A) ?? Color;

    public virtual bool Contains(Vector2 local) => Node.Rect.Contains(local);

    protected internal abstract void Draw(Painter painter);

    /// <summary>Gives the object a size that no longer follows its parent's.</summary>
    protected void Resize(Vector2 size)
    {
        var position = Node.LocalPosition;
        Node.AnchorMax = Node.AnchorMin;
        Node.SizeDelta = size;
        Node.LocalPosition = position;
    }
}
