namespace Vesk.Scene;

/// <summary>An object of the scene: a named rectangle in a tree, carrying components.</summary>
public sealed partial class Node
{
    readonly List<Node> children = [];
    readonly List<Component> components = [];
    bool active = true;

    /// <summary>A node outside the tree. Its components are created when it is given a parent that is shown.</summary>
    public Node(string name) : this(Stage.Current, name) { }

    Node(Stage stage, string name)
    {
        Stage = stage;
        Name = name;
    }

    public Stage Stage { get; }

    public string Name { get; set; }

    public string? Tag { get; set; }

    public Node? Parent { get; private set; }

    public IReadOnlyList<Node> Children => children;

    public IReadOnlyList<Component> Components => components;

    public int ChildCount => children.Count;

    public bool IsDestroyed { get; private set; }

    /// <summary>This node's own flag; it is shown only if all above it are, too.</summary>
    public bool Active
    {
        get => active;
        set
        {
            active = value;
            RefreshActivity();
        }
    }

    public bool ActiveInHierarchy { get; private set; }

    /// <summary>The place among the parent's children; later ones are drawn on top.</summary>
    public int SiblingIndex
    {
        get => Parent?.children.IndexOf(this) ?? 0;
        set
        {
            if (Parent == null)
                return;
            Parent.children.Remove(this);
            Parent.children.Insert(Math.Clamp(value, 0, Parent.children.Count), this);
        }
    }

    /// <summary>The names from the top of the tree down to here.</summary>
    public string Path => Parent == null || Parent == Stage.Root ? Name : $"{Parent.Path}/{Name}";

    public Node this[int index] => children[index];

    /// <summary>Makes room now, so that taking up to that many children later allocates nothing.</summary>
    public void ReserveChildren(int count) => children.EnsureCapacity(count);

    public void MoveToFront() => SiblingIndex = int.MaxValue;

    public void MoveToBack() => SiblingIndex = 0;

    public Node AddChild(string name)
    {
        var child = new Node(Stage, name);
        child.SetParent(this);
        return child;
    }

    /// <summary>Becomes the parent's last child, keeping either its anchored position or its place on screen.</summary>
    public void SetParent(Node parent, bool keepPlace = false)
    {
        ObjectDisposedException.ThrowIf(parent.IsDestroyed, parent);
        if (parent.IsWithin(this))
            throw new ArgumentException($"{Path} can't become a child of its own descendant.", nameof(parent));
        if (IsDestroyed)
            return;
        var place = keepPlace ? (Position, WorldRotation, WorldScale, Size) : default;
        Parent?.children.Remove(this);
        Parent = parent;
        parent.children.Add(this);
        Invalidate();
        if (keepPlace)
        {
            Size = place.Size;
            WorldScale = place.WorldScale;
            WorldRotation = place.WorldRotation;
            Position = place.Position;
        }
        RefreshActivity();
    }

    /// <summary>Whether this is the other node or lies below it.</summary>
    public bool IsWithin(Node other) => this == other || Parent?.IsWithin(other) == true;

    /// <summary>
    /// Adds a component. On a node that is shown it is created inside this call, after <paramref name="setUp"/>.
    /// </summary>
    public T Add<T>(Action<T>? setUp = null) where T : Component, new()
    {
        var component = new T { Node = this };
        setUp?.Invoke(component);
        return Add(component);
    }

    public T Add<T>(T component) where T : Component
    {
        component.Node = this;
        components.Add(component);
        component.CreateOnce();
        component.Synchronize();
        return component;
    }

    public Component Add(Type type) => Add((Component)Activator.CreateInstance(type)!);

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>Calls the named operation on each component that has one.</summary>
    public void Send(string operation, params object?[] arguments)
    {
        foreach (var component in components.ToArray())
        {
            if (!component.IsDestroyed)
                component.Call(operation, arguments);
        }
    }

    /// <summary>A copy with all below it, as last child of <paramref name="parent"/> or of the same parent.</summary>
    public Node Clone(Node? parent = null)
    {
        var copy = NodeCopier.Copy(this);
        if ((parent ?? Parent) is { } home)
            copy.SetParent(home);
        return copy;
    }

    /// <summary>Disables and destroys the components of this branch inside the call, and takes it out of the tree.</summary>
    public void Destroy()
    {
        if (IsDestroyed)
            return;
        var ending = GetAllBelow<Component>();
        MarkDestroyed();
        RefreshActivity();
        foreach (var component in ending)
            component.End();
        Parent?.children.Remove(this);
        Parent = null;
    }

    /// <summary>Destroys the children from the given index on.</summary>
    public void DestroyChildren(int from = 0)
    {
        foreach (var child in children.Skip(from).ToArray())
            child.Destroy();
    }

    public override string ToString() => Path;

    internal static Node CreateRoot(Stage stage) => new(stage, "") { ActiveInHierarchy = true, SizeDelta = new(1920, 1080) };

    internal void Forget(Component component) => components.Remove(component);

    void MarkDestroyed()
    {
        IsDestroyed = true;
        foreach (var child in children)
            child.MarkDestroyed();
    }

    // The flags of the whole branch change before any hook runs, so every hook sees the tree as it now is.
    void RefreshActivity()
    {
        var changing = Stage.Changing;
        var first = changing.Count;
        SpreadActivity(changing);
        var end = changing.Count;
        for (var i = first; i < end; i++)
            changing[i].CreateOnce();
        for (var i = first; i < end; i++)
            changing[i].Synchronize();
        changing.RemoveRange(first, end - first);
    }

    void SpreadActivity(List<Component> changing)
    {
        var shown = active && !IsDestroyed && (Parent?.ActiveInHierarchy ?? this == Stage.Root);
        if (shown == ActiveInHierarchy)
            return;
        ActiveInHierarchy = shown;
        changing.AddRange(components);
        foreach (var child in children)
            child.SpreadActivity(changing);
    }
}
