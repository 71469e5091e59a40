/*
 * Stateless extension methods carry colours, matrices and rectangles over to Skia, and matrices
 * back.
 */
using System.Numerics;
using SkiaSharp;

namespace Vesk.Scene;

/// <summary>The scene's values as Skia wants them.</summary>
public static class SkiaConversions
{
    public static SKColor ToSkia(this Color color) => new(color.ToArgb());

    /// <summary>
    /// Numerics multiplies row vectors, so M21, not M12, becomes Skia's SkewX.
    /// </summary>
    public static SKMatrix ToSkia(this in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);

    /// <summary>
    /// Perspective terms are dropped.
    /// </summary>
    public static Matrix3x2 ToNumerics(this in SKMatrix m) => new(m.ScaleX, m.SkewY, m.SkewX, m.ScaleY, m.TransX, m.TransY);

    /// <summary>
    /// Skia's Top receives the rectangle's Bottom, because y counts upwards here.
    /// </summary>
    public static SKRect ToSkia(this Rect rect) => new(rect.Left, rect.Bottom, rect.Right, rect.Top);
}
