namespace Vesk.Scene;

/// <summary>Places its active children. One that code moves stays there until the group changes.</summary>
public abstract class LayoutGroup : LayoutController, ILayoutElement
{
    readonly List<Node> items = [];
    readonly List<Slot> planned = [];
    readonly List<Slot>[] applied = [[], []];

    /// <summary>A child's stretch along one axis, from the group's left or upper edge.</summary>
    protected readonly record struct Slot(Node Child, float Start, float Length);

    public Insets Padding { get; set; }

    public TextAnchor ChildAlignment { get; set; }

    public float PreferredWidth => Padding.Horizontal + Measure(Items(), 0);

    public float PreferredHeight => Padding.Vertical + Measure(Items(), 1);

    internal bool SetsLengthOf(Node child, int axis) => SetsLengths(axis) && Holds(child);

    internal void PlaceChildren(int axis, bool force)
    {
        planned.Clear();
        Plan(Items(), axis, planned);
        var last = applied[axis];
        var isSame = !force && last.Count == planned.Count;
        for (var i = 0; isSame && i < last.Count; i++)
            isSame = last[i] == planned[i];
        if (isSame)
            return;

        last.Clear();
        last.AddRange(planned);
        foreach (var (child, start, length) in planned)
            child.Place(axis, (axis == 0 ? Padding.Left : Padding.Top) + start, length);
    }

    protected abstract bool SetsLengths(int axis);

    /// <summary>The length that the children need, without the padding.</summary>
    protected abstract float Measure(List<Node> children, int axis);

    /// <summary>Adds a slot for each child, counted from inside the padding.</summary>
    protected abstract void Plan(List<Node> children, int axis, List<Slot> slots);

    protected float Room(int axis) => Node.Size[axis] - (axis == 0 ? Padding.Horizontal : Padding.Vertical);

    /// <summary>Where something of that length starts when it is aligned in the room.</summary>
    protected float Align(int axis, float length) =>
        (Room(axis) - length) * (axis == 0 ? (int)ChildAlignment % 3 : (int)ChildAlignment / 3) / 2;

    static bool Holds(Node child) => child.Active && Layout.Enabled<LayoutElement>(child) is not { Ignore: true };

    List<Node> Items()
    {
        items.Clear();
        for (var i = 0; i < Node.ChildCount; i++)
        {
            if (Holds(Node[i]))
                items.Add(Node[i]);
        }
        return items;
    }
}
