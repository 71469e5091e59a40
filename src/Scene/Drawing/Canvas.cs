namespace Vesk.Scene;

/// <summary>
/// A canvas that overrides sorting lifts its objects out of the masks above it and over the rest of its
/// <see cref="IDrawScope"/>, or with a negative order lowers them. Outermost canvases are always drawn by their order.
/// </summary>
public class Canvas : Component
{
    public bool OverrideSorting { get; set; }

    public int SortingOrder { get; set; }
}
