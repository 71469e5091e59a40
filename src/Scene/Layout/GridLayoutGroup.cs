using System.Numerics;

namespace Vesk.Scene;

/// <summary>Places its children in cells of one size: row by row, or column by column when the number of rows is fixed.</summary>
public class GridLayoutGroup : LayoutGroup
{
    public Vector2 CellSize { get; set; } = new(100);

    public Vector2 Spacing { get; set; }

    /// <summary>0 is as many as the width has room for.</summary>
    public int Columns { get; set; }

    /// <summary>Set for a grid that grows sideways.</summary>
    public int Rows { get; set; }

    protected override bool SetsLengths(int axis) => true;

    protected override float Measure(List<Node> children, int axis)
    {
        var isAlongLine = axis == (Rows > 0 ? 1 : 0);
        var cells = isAlongLine ? Math.Min(CellsInLine, children.Count) : (children.Count + CellsInLine - 1) / CellsInLine;
        return Math.Max(0, cells * Pitch[axis] - Spacing[axis]);
    }

    protected override void Plan(List<Node> children, int axis, List<Slot> slots)
    {
        var start = Align(axis, Measure(children, axis));
        for (var i = 0; i < children.Count; i++)
        {
            var cell = axis == (Rows > 0 ? 1 : 0) ? i % CellsInLine : i / CellsInLine;
            slots.Add(new Slot(children[i], start + cell * Pitch[axis], CellSize[axis]));
        }
    }

    Vector2 Pitch => CellSize + Spacing;

    int CellsInLine => Rows > 0 ? Rows : Columns > 0 ? Columns : Math.Max(1, (int)((Room(0) + Spacing.X + 0.01f) / Pitch.X));
}
