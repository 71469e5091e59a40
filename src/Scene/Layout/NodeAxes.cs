using System.Numerics;

namespace Vesk.Scene;

/// <summary>Changes a rectangle along one axis: 0 is x, 1 is y.</summary>
public static class NodeAxes
{
    public static void SetAnchors(this Node node, int axis, float min, float max)
    {
        node.AnchorMin = node.AnchorMin.WithElement(axis, min);
        node.AnchorMax = node.AnchorMax.WithElement(axis, max);
    }

    public static void SetLength(this Node node, int axis, float length)
    {
        if (axis == 0)
            node.Width = length;
        else
            node.Height = length;
    }

    /// <summary>Places the node at a distance from its parent's left or upper edge.</summary>
    public static void Place(this Node node, int axis, float start, float length)
    {
        node.SetAnchors(axis, axis, axis);
        node.SetLength(axis, length);
        if (axis == 0)
            node.X = start + length * node.Pivot.X;
        else
            node.Y = -start - length * (1 - node.Pivot.Y);
    }
}
