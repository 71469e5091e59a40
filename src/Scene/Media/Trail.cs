using System.Numerics;

namespace Vesk.Scene;

/// <summary>Draws the way that its object has lately come within its parent, as a line that thins out behind it.</summary>
public class Trail : Graphic
{
    readonly List<(Vector2 Position, double Time)> points = [];

    public Trail() => CatchesPointer = false;

    /// <summary>How many seconds of the way show.</summary>
    public float Lifetime { get; set; } = 0.4f;

    public float Width { get; set; } = 16;

    public float EndWidth { get; set; }

    protected internal override bool IsInvisible => base.IsInvisible || points.Count < 2;

    protected internal override Rect Bounds
    {
        get
        {
            var min = points[0].Position;
            var max = points[0].Position;
            foreach (var (position, _) in points)
            {
                min = Vector2.Min(min, position);
                max = Vector2.Max(max, position);
            }
            return Rect.Between(min, max).Grow(Math.Max(Width, EndWidth)).Transform(ParentToLocal);
        }
    }

    Matrix3x2 ParentToLocal =>
        Matrix3x2.Invert(Node.LocalToWorld, out var inverse) ? Node.Parent!.LocalToWorld * inverse : default;

    /// <summary>Forgets the way, as after a jump that should leave no trace.</summary>
    public void Clear() => points.Clear();

    protected override void OnDisable() => Clear();

    protected internal override void LateUpdate()
    {
        if (points.Count == 0 || points[^1].Position != Node.LocalPosition)
            points.Add((Node.LocalPosition, Clock.Time));
        else if (points.Count == 1)
            points[0] = (Node.LocalPosition, Clock.Time);
        while (points.Count > 1 && Clock.Time - points[0].Time > Lifetime)
            points.RemoveAt(0);
    }

    protected internal override void Draw(Painter painter)
    {
        painter.Matrix = ParentToLocal * painter.Matrix;
        for (var i = 1; i < points.Count; i++)
        {
            var age = (float)(Clock.Time - points[i].Time) / Lifetime;
            painter.Line(points[i - 1].Position, points[i].Position, float.Lerp(Width, EndWidth, age), ShownColor);
        }
    }
}
