using System.Numerics;

namespace Vesk.Scene;

/// <summary>Shows its object and all below it only inside its rectangle; the pointer hits nothing that is cut off.</summary>
public class Mask : Component
{
    /// <summary>Rounds the corners; a large value makes a pill or a disc.</summary>
    public float Radius { get; set; }

    /// <summary>Whether a graphic on the mask's own object is drawn. It catches the pointer either way.</summary>
    public bool ShowGraphic { get; set; } = true;

    internal bool Contains(Vector2 world) =>
        Geometry.TryToLocal(Node, world, out var local) && Geometry.RoundedContains(Node.Rect, Radius, local);
}
