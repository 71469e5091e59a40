namespace Vesk.Scene;

/// <summary>Tells layout groups and content fitters how to treat its object; a negative size is no wish.</summary>
public class LayoutElement : Component, ILayoutElement
{
    /// <summary>Whether the parent's group leaves the object alone.</summary>
    public bool Ignore { get; set; }

    public float PreferredWidth { get; set; } = -1;

    public float PreferredHeight { get; set; } = -1;

    public float MinWidth { get; set; }

    public float MinHeight { get; set; }

    public float MaxWidth { get; set; } = float.PositiveInfinity;

    public float MaxHeight { get; set; } = float.PositiveInfinity;

    /// <summary>The object's share of the room that is left over in a row or column that sizes its children.</summary>
    public float Flexible { get; set; }

    internal float Limit(int axis, float length) =>
        axis == 0 ? Math.Max(MinWidth, Math.Min(MaxWidth, length)) : Math.Max(MinHeight, Math.Min(MaxHeight, length));
}
