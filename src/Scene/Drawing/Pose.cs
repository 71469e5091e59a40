using System.Numerics;

namespace Vesk.Scene;

/// <summary>
/// Draws its object and all below it aside from their place. Layout, code and pointer find everything where it is, so what
/// moves like this can be used at any moment.
/// </summary>
public class Pose : Component
{
    /// <summary>In the parent's units.</summary>
    public Vector2 Shift { get; set; }

    public Vector2 Stretch { get; set; } = Vector2.One;

    /// <summary>Degrees, anticlockwise.</summary>
    public float Tilt { get; set; }

    public float Opacity { get; set; } = 1;

    /// <summary>The point that stretch and tilt leave alone, as a share of the rectangle.</summary>
    public Vector2 Foot { get; set; } = new(0.5f);

    bool IsAtRest => Shift == Vector2.Zero && Stretch == Vector2.One && Tilt == 0;

    /// <summary>From where things are to where they are drawn, both in world units.</summary>
    internal Matrix3x2 Warp()
    {
        var toWorld = Node.LocalToWorld;
        if (IsAtRest || !Matrix3x2.Invert(toWorld, out var toLocal))
            return Matrix3x2.Identity;
        var foot = Node.Rect.Min + Foot * Node.Size;
        var warp = toLocal * Matrix3x2.CreateScale(Stretch, foot)
            * Matrix3x2.CreateRotation(float.DegreesToRadians(Tilt), foot) * toWorld;
        warp.Translation += Node.Parent is { } parent ? Vector2.TransformNormal(Shift, parent.LocalToWorld) : Shift;
        return warp;
    }
}
