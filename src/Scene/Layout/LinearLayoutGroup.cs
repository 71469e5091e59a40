namespace Vesk.Scene;

/// <summary>Places its children one after another along an axis.</summary>
public abstract class LinearLayoutGroup(int mainAxis) : LayoutGroup
{
    public float Spacing { get; set; }

    /// <summary>Whether children get the width they ask for; otherwise they keep their own.</summary>
    public bool ControlChildWidth { get; set; }

    public bool ControlChildHeight { get; set; }

    /// <summary>Whether the children fill the group's width: sharing it in a row, each all of it in a column.</summary>
    public bool ExpandChildWidth { get; set; }

    public bool ExpandChildHeight { get; set; }

    protected override bool SetsLengths(int axis) => Expands(axis) || (axis == 0 ? ControlChildWidth : ControlChildHeight);

    protected override float Measure(List<Node> children, int axis)
    {
        var sum = 0f;
        var longest = 0f;
        foreach (var child in children)
        {
            var length = LengthOf(child, axis);
            sum += length;
            longest = Math.Max(longest, length);
        }
        return axis == mainAxis ? sum + Spacing * Math.Max(0, children.Count - 1) : longest;
    }

    protected override void Plan(List<Node> children, int axis, List<Slot> slots)
    {
        if (axis == mainAxis)
        {
            PlanAlong(children, slots);
            return;
        }
        foreach (var child in children)
        {
            var length = Expands(axis) ? Room(axis) : LengthOf(child, axis);
            if (SetsLengths(axis))
                length = Math.Min(length, Room(axis));
            slots.Add(new Slot(child, Align(axis, length), length));
        }
    }

    void PlanAlong(List<Node> children, List<Slot> slots)
    {
        var needed = Measure(children, mainAxis);
        var shares = 0f;
        foreach (var child in children)
            shares += ShareOf(child);

        var start = shares > 0 ? 0 : Align(mainAxis, needed);
        foreach (var child in children)
        {
            var extra = shares > 0 ? (Room(mainAxis) - needed) * ShareOf(child) / shares : 0;
            var length = Math.Max(0, LengthOf(child, mainAxis) + extra);
            slots.Add(new Slot(child, start, length));
            start += length + Spacing;
        }
    }

    bool Expands(int axis) => axis == 0 ? ExpandChildWidth : ExpandChildHeight;

    float LengthOf(Node child, int axis) => SetsLengths(axis) ? Layout.Preferred(child, axis) : child.Size[axis];

    float ShareOf(Node child) =>
        SetsLengths(mainAxis) ? Math.Max(Layout.Enabled<LayoutElement>(child)?.Flexible ?? 0, Expands(mainAxis) ? 1 : 0) : 0;
}

/// <summary>Places its children in a row, from the left.</summary>
public class HorizontalLayoutGroup() : LinearLayoutGroup(0);

/// <summary>Places its children in a column, from the top.</summary>
public class VerticalLayoutGroup() : LinearLayoutGroup(1);
