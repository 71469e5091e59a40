namespace Vesk.Scene;

/// <summary>Runs the layout groups and content fitters: widths first, because heights depend on them.</summary>
public sealed class Layout
{
    readonly List<LayoutController> controllers = [];

    public Layout() => Stage.Current.LayoutPhase += UpdateAll;

    /// <summary>Fits and places everything on and below an object now, shown or not.</summary>
    public static void Rebuild(Node node)
    {
        Run(node, force: true);
        for (var i = 0; i < node.ChildCount; i++)
            Rebuild(node[i]);
    }

    /// <summary>What the components of an object ask for; without any wish, the size it has.</summary>
    public static float PreferredWidth(Node node) => Preferred(node, 0);

    internal static float Preferred(Node node, int axis)
    {
        var element = Enabled<LayoutElement>(node);
        var wish = element is null ? -1 : Wish(element, axis);
        if (wish < 0)
            wish = ContentWish(node, axis);
        if (wish < 0)
            wish = node.Size[axis];
        return element?.Limit(axis, wish) ?? wish;
    }

    /// <summary>Brings one object and the groups nested in it up to date.</summary>
    internal static void Update(Node node) => Run(node, force: false);

    internal static T? Enabled<T>(Node? node) where T : Component => node?.Get<T>() is { Enabled: true } found ? found : null;

    internal void Add(LayoutController controller) => controllers.Add(controller);

    internal void Remove(LayoutController controller) => controllers.Remove(controller);

    // A picture behind a group or a text is only their background.
    static float ContentWish(Node node, int axis)
    {
        var wish = -1f;
        for (var i = 0; i < node.Components.Count; i++)
        {
            if (node.Components[i] is not (ILayoutElement element and Component { Enabled: true }) || element is LayoutElement)
                continue;
            if (element is not Image image)
                return Wish(element, axis);
            if (image.Sprite is not null)
                wish = Wish(element, axis);
        }
        return wish;
    }

    static float Wish(ILayoutElement element, int axis) => axis == 0 ? element.PreferredWidth : element.PreferredHeight;

    static void Run(Node node, bool force)
    {
        for (var axis = 0; axis < 2; axis++)
        {
            Fit(node, axis);
            Place(node, axis, force);
        }
    }

    static void Fit(Node node, int axis)
    {
        if (Enabled<LayoutGroup>(node) is not null)
        {
            for (var i = 0; i < node.ChildCount; i++)
            {
                if (node[i].Active)
                    Fit(node[i], axis);
            }
        }
        if (Enabled<LayoutGroup>(node.Parent)?.SetsLengthOf(node, axis) != true)
            Enabled<ContentFitter>(node)?.Fit(axis);
    }

    static void Place(Node node, int axis, bool force)
    {
        if (Enabled<LayoutGroup>(node) is not { } group)
            return;
        group.PlaceChildren(axis, force);
        for (var i = 0; i < node.ChildCount; i++)
        {
            if (node[i].Active)
                Place(node[i], axis, force);
        }
    }

    void UpdateAll()
    {
        foreach (var controller in controllers)
        {
            if (Enabled<LayoutGroup>(controller.Node.Parent) is null && controller == FirstController(controller.Node))
                Update(controller.Node);
        }
    }

    static LayoutController? FirstController(Node node) =>
        Enabled<LayoutGroup>(node) ?? (LayoutController?)Enabled<ContentFitter>(node);
}
