using System.Numerics;
using System.Runtime.InteropServices;

namespace Vesk.Scene;

/// <summary>
/// All shown graphics from back to front with the masks and groups that hold for each; drawing and hit testing share it.
/// </summary>
sealed class DrawOrder
{
    public const int NoMask = -1;

    readonly List<Entry> entries = [];
    readonly List<MaskEntry> masks = [];
    readonly List<Matrix3x2> warps = [];

    /// <summary>What an object inherits from those above it.</summary>
    /// <param name="Warp">The index of what its poses add up to.</param>
    public record struct Context(float Opacity, int Mask, int Order, int Warp, bool BlocksPointer, bool InCanvas);

    public record struct Entry(Graphic Graphic, Context Context);

    public readonly record struct MaskEntry(Mask Mask, int Outer, int Warp);

    public ReadOnlySpan<Entry> Entries => CollectionsMarshal.AsSpan(entries);

    public ReadOnlySpan<MaskEntry> Masks => CollectionsMarshal.AsSpan(masks);

    /// <summary>From where things are to where they are drawn; the first one changes nothing.</summary>
    public ReadOnlySpan<Matrix3x2> Warps => CollectionsMarshal.AsSpan(warps);

    public void Build(Node root)
    {
        entries.Clear();
        masks.Clear();
        warps.Clear();
        warps.Add(Matrix3x2.Identity);
        Visit(root, new Context(1, NoMask, Order: 0, Warp: 0, BlocksPointer: true, InCanvas: false));
        SortFrom(0, 0);
    }

    public Graphic? TopAt(Vector2 world)
    {
        for (var i = entries.Count - 1; i >= 0; i--)
        {
            var (graphic, context) = entries[i];
            if (graphic.CatchesPointer && context.BlocksPointer && Geometry.TryToLocal(graphic.Node, world, out var local)
                && graphic.Contains(local) && MasksShow(context.Mask, world))
            {
                return graphic;
            }
        }
        return null;
    }

    bool MasksShow(int mask, Vector2 world) =>
        mask == NoMask || (masks[mask].Mask.Contains(world) && MasksShow(masks[mask].Outer, world));

    void Visit(Node node, Context context)
    {
        var first = entries.Count;
        var isScope = Enter(node, ref context);
        var order = context.Order;
        if (isScope)
            SetOrderFrom(first, context.Order = 0);

        var children = node.Children;
        for (var i = 0; i < children.Count; i++)
        {
            if (children[i].Active)
                Visit(children[i], context);
        }
        if (isScope)
            SortFrom(first, order);
    }

    /// <summary>
    /// Lists an object's own graphics and applies its other components; true when it keeps inner canvases to itself.
    /// </summary>
    bool Enter(Node node, ref Context context)
    {
        var first = entries.Count;
        var isScope = false;
        Mask? mask = null;
        var components = node.Components;
        for (var i = 0; i < components.Count; i++)
        {
            switch (components[i])
            {
                case Graphic { Enabled: true } graphic:
                    entries.Add(new Entry(graphic, default));
                    break;
                case CanvasGroup { Enabled: true } group:
                    context.Opacity *= group.Alpha;
                    context.BlocksPointer &= group.BlocksPointer;
                    break;
                case Pose { Enabled: true } pose:
                    context.Opacity *= pose.Opacity;
                    warps.Add(pose.Warp() * warps[context.Warp]);
                    context.Warp = warps.Count - 1;
                    break;
                case Mask { Enabled: true } found:
                    mask = found;
                    break;
                case Canvas { Enabled: true } canvas when canvas.OverrideSorting || !context.InCanvas:
                    isScope |= !context.InCanvas && !canvas.OverrideSorting;
                    context = context with { Order = canvas.SortingOrder, Mask = NoMask, InCanvas = true };
                    break;
                case IDrawScope:
                    isScope = context.InCanvas = true;
                    break;
            }
        }

        if (mask is not null)
        {
            masks.Add(new MaskEntry(mask, context.Mask, context.Warp));
            context.Mask = masks.Count - 1;
        }
        foreach (ref var entry in CollectionsMarshal.AsSpan(entries)[first..])
            entry.Context = mask is { ShowGraphic: false } ? context with { Opacity = 0 } : context;
        return isScope;
    }

    /// <summary>Orders a finished scope, which from then on counts as one thing in the scope around it.</summary>
    void SortFrom(int first, int outerOrder)
    {
        // Insertion sort: stable, free of allocation, and nearly always there is nothing to move.
        var scope = CollectionsMarshal.AsSpan(entries)[first..];
        for (var i = 1; i < scope.Length; i++)
        {
            var place = i;
            while (place > 0 && scope[place - 1].Context.Order > scope[i].Context.Order)
                place--;
            if (place == i)
                continue;
            var moved = scope[i];
            scope[place..i].CopyTo(scope[(place + 1)..]);
            scope[place] = moved;
        }
        SetOrderFrom(first, outerOrder);
    }

    void SetOrderFrom(int first, int order)
    {
        foreach (ref var entry in CollectionsMarshal.AsSpan(entries)[first..])
            entry.Context = entry.Context with { Order = order };
    }
}
