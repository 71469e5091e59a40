using System.Collections;

namespace Vesk.Scene;

/// <summary>
/// Copies a branch with the public state of its components; references into the branch then point into the copy.
/// </summary>
sealed class NodeCopier
{
    readonly Dictionary<object, object> twins = new(ReferenceEqualityComparer.Instance);
    readonly List<Component> originals = [];

    public static Node Copy(Node original)
    {
        var copier = new NodeCopier();
        var copy = copier.CopyTree(original);
        foreach (var component in copier.originals)
            copier.CopyMembers(component, copier.twins[component]);
        return copy;
    }

    Node CopyTree(Node original)
    {
        var copy = new Node(original.Name) { Tag = original.Tag, Active = original.Active };
        copy.CopyRectangleFrom(original);
        twins[original] = copy;
        foreach (var component in original.Components)
        {
            twins[component] = copy.Add(component.GetType());
            originals.Add(component);
        }
        foreach (var child in original.Children)
            CopyTree(child).SetParent(copy);
        return copy;
    }

    void CopyMembers(object from, object to)
    {
        foreach (var member in Member.Of(from.GetType()))
        {
            if (!member.IsCopied || member.Type.IsAssignableTo(typeof(Delegate)))
                continue;
            if (member.Type.IsAssignableTo(typeof(SignalBase)))
                CopyBindings((SignalBase)member.Get(from)!, (SignalBase)member.Get(to)!);
            else if (member.Set != null)
                member.Set(to, Twin(member.Get(from)));
            else if (IsList(member.Type) && member.Get(from) is IList items && member.Get(to) is IList target && items != target)
                Fill(target, items);
        }
    }

    void CopyBindings(SignalBase from, SignalBase to)
    {
        foreach (var (target, operation, arguments) in from.Bindings)
            to.Bind((Component)Twin(target)!, operation, (object?[])Twin(arguments)!);
    }

    object? Twin(object? value)
    {
        switch (value)
        {
            case null or string or ValueType:
                return value;
            case Node or Component:
                return twins.GetValueOrDefault(value, value);
            case Array { Rank: 1 } items:
                var array = (Array)items.Clone();
                for (var i = 0; i < array.Length; i++)
                    array.SetValue(Twin(items.GetValue(i)), i);
                return array;
            case IList items when IsList(items.GetType()):
                return Fill((IList)Activator.CreateInstance(items.GetType())!, items);
            case var _ when HoldsSceneReferences(value.GetType()):
                if (!twins.TryGetValue(value, out var twin))
                    CopyMembers(value, twin = twins[value] = Activator.CreateInstance(value.GetType())!);
                return twin;
            default:
                return value;
        }
    }

    IList Fill(IList target, IList items)
    {
        target.Clear();
        foreach (var item in items)
            target.Add(Twin(item));
        return target;
    }

    static bool IsList(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>);

    // Such as a row of a list in a template. Other objects (sprites, sounds, data) are shared with the copy.
    static bool HoldsSceneReferences(Type type) =>
        type.GetConstructor(Type.EmptyTypes) != null && Member.Of(type).Any(member =>
            member.Set != null && (member.Type == typeof(Node) || member.Type.IsAssignableTo(typeof(Component))));
}
