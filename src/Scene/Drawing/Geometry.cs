using System.Numerics;

namespace Vesk.Scene;

/// <summary>The few calculations that drawing and hit testing share.</summary>
static class Geometry
{
    /// <summary>A corner radius that leaves the ends of a rectangle no rounder than half circles.</summary>
    public static float FittingRadius(Rect rect, float radius) =>
        Math.Max(0, Math.Min(radius, Math.Min(rect.Width, rect.Height) / 2));

    public static bool RoundedContains(Rect rect, float radius, Vector2 point)
    {
        radius = FittingRadius(rect, radius);
        var beyondCore = Vector2.Abs(point - rect.Center) - rect.Size / 2 + new Vector2(radius);
        return Vector2.Max(beyondCore, Vector2.Zero).LengthSquared() <= radius * radius;
    }

    public static Rect Around(Vector2 middle, Vector2 size) => new(middle - size / 2, size);

    /// <summary>The largest rectangle of a shape that fits in the middle of a box.</summary>
    public static Rect FitInside(Rect box, Vector2 shape) =>
        Around(box.Center, shape * Math.Min(box.Width / shape.X, box.Height / shape.Y));

    /// <summary>False when the object is scaled to nothing and so has no inside.</summary>
    public static bool TryToLocal(Node node, Vector2 world, out Vector2 local)
    {
        var invertible = Matrix3x2.Invert(node.LocalToWorld, out var worldToLocal);
        local = Vector2.Transform(world, worldToLocal);
        return invertible;
    }
}
