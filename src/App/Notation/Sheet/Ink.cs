namespace Vesk.App.Notation;

/// <summary>
/// A drawing of lines, boxes and short labels, kept until it is gone. Its y counts downward from the node's pivot.
/// </summary>
public class Ink : Graphic
{
    public static readonly Color Dark = Color.Rgb(0x1E2452);

    readonly List<(Vector2 From, Vector2 To, float Width, Color Color)> lines = [];
    readonly List<(Rect Rect, Color Color, float Radius, float Stroke)> boxes = [];

    public Ink() => CatchesPointer = false;

    // Stems, arcs and marks reach beyond the node's rectangle.
    protected override Rect Bounds => Node.Rect.Grow(SheetGeometry.StaffTop);

    public void Line(float x1, float y1, float x2, float y2, float width = 2, Color? color = null) =>
        lines.Add((new(x1, -y1), new(x2, -y2), width, color ?? Dark));

    /// <summary>Draws a line through the given points, each an x and a y.</summary>
    public void Path(Vector2 at, float width, params ReadOnlySpan<float> points)
    {
        for (var i = 2; i < points.Length; i += 2)
            Line(at.X + points[i - 2], at.Y + points[i - 1], at.X + points[i], at.Y + points[i + 1], width);
    }

    /// <param name="point">Maps the share of the way to a place.</param>
    public void Curve(int steps, Func<float, Vector2> point)
    {
        for (var step = 0; step < steps; step++)
        {
            var from = point((float)step / steps);
            var to = point((step + 1f) / steps);
            Line(from.X, from.Y, to.X, to.Y);
        }
    }

    /// <param name="rise">Positive bows upward.</param>
    public void Arc(float x1, float x2, float y, float rise) =>
        Curve(12, t => new(float.Lerp(x1, x2, t), y - rise * 4 * t * (1 - t)));

    /// <summary>Boxes lie over the lines.</summary>
    public void Box(float x, float y, float width, float height, Color? color = null, float radius = 0, float stroke = 0) =>
        boxes.Add((new Rect(x, -y - height, width, height), color ?? Dark, radius, stroke));

    public void Dot(float x, float y, float radius, float stroke = 0) =>
        Box(x - radius, y - radius, 2 * radius, 2 * radius, null, radius, stroke);

    /// <summary>A text centred on the point, over all else.</summary>
    public CachedText Label(string text, float x, float y, float size, Color? color = null)
    {
        var node = Node.AddChild("label");
        node.SetAnchor(Node.Pivot);
        node.Size = new(size);
        node.AnchoredPosition = new(x, -y);
        return node.Add(new CachedText { Value = text, FontSize = size, Color = color ?? Dark });
    }

    protected override void Draw(Painter painter)
    {
        foreach (var (from, to, width, color) in lines)
            painter.Line(from, to, width, color);
        foreach (var (rect, color, radius, stroke) in boxes)
            painter.Box(rect, color, radius, stroke);
    }
}
