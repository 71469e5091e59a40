using System.Collections;
using System.Reflection;

namespace Vesk.Scene;

/// <summary>
/// A template with its types, fields and assets looked up, so that an instance costs little more than its objects.
/// </summary>
sealed class TemplatePlan
{
    readonly string name;
    readonly NodeData[] nodes;
    readonly AssetLibrary library;
    readonly Type?[][] types;
    readonly List<(int Node, int Component, Setter Set)> setters = [];

    delegate object? Source(Instance instance);

    delegate void Setter(object target, Instance instance);

    sealed record Instance(Node[] Nodes, Component?[][] Components);

    public TemplatePlan(string name, NodeData[] nodes, AssetLibrary library)
    {
        this.name = name;
        this.nodes = nodes;
        this.library = library;
        types = Array.ConvertAll(nodes, node => Array.ConvertAll(node.Components, FindType));
        for (var node = 0; node < nodes.Length; node++)
        {
            for (var component = 0; component < types[node].Length; component++)
            {
                if (types[node][component] is not { } type)
                    continue;
                foreach (var setter in SettersOf(type, nodes[node].Components[component].Fields))
                    setters.Add((node, component, setter));
            }
        }
    }

    /// <summary>The tree, outside the scene: no hook has run.</summary>
    public Node Build()
    {
        var instance = new Instance(new Node[nodes.Length], new Component?[nodes.Length][]);
        for (var i = 0; i < nodes.Length; i++)
        {
            var node = instance.Nodes[i] = Create(nodes[i]);
            if (nodes[i].Parent >= 0)
                node.SetParent(instance.Nodes[nodes[i].Parent]);
            instance.Components[i] = Array.ConvertAll(types[i], type => type is null ? null : node.Add(type));
        }
        foreach (var (node, component, set) in setters)
        {
            try
            {
                set(instance.Components[node][component]!, instance);
            }
            catch (TargetInvocationException failure)
            {
                Stage.Current.Report(failure.InnerException ?? failure, instance.Nodes[node]);
            }
        }
        return instance.Nodes[0];
    }

    static Node Create(NodeData data) => new(data.Name)
    {
        Tag = data.Tag.Length > 0 ? data.Tag : null,
        Active = data.Active,
        AnchorMin = data.Placement.AnchorMin,
        AnchorMax = data.Placement.AnchorMax,
        Pivot = data.Placement.Pivot,
        AnchoredPosition = data.Placement.AnchoredPosition,
        SizeDelta = data.Placement.SizeDelta,
        Scale = data.Placement.Scale,
        Rotation = data.Placement.Rotation,
    };

    Type? FindType(ComponentData component)
    {
        var type = library.FindType(component.Type);
        if (type is null)
            WarnOutdated($"the component {component.Type}");
        return type;
    }

    // Downloaded content may be older or newer than the program. What still fits is used.
    void WarnOutdated(string what) => Stage.Current.Warn($"The template {name} is from another version: {what} doesn't fit.");

    List<Setter> SettersOf(Type type, FieldData[] fields)
    {
        var found = new List<Setter>(fields.Length);
        foreach (var field in fields)
        {
            try
            {
                var member = Member.Of(type).FirstOrDefault(other => other.Name == field.Name) ?? throw new FormatException();
                found.Add(SetterOf(member, field.Value));
            }
            catch (FormatException)
            {
                WarnOutdated($"the field {type.Name}.{field.Name}");
            }
        }
        return found;
    }

    Setter SetterOf(Member member, FieldValue value)
    {
        if (member.Type.IsAssignableTo(typeof(SignalBase)) && value is FieldValue.Items listeners)
            return (target, instance) => Bind((SignalBase)member.Get(target)!, listeners, instance);
        if (member.Set is null && value is FieldValue.Record record)
        {
            var inner = SettersOf(member.Type, record.Fields);
            return (target, instance) => Fill(member.Get(target)!, inner, instance);
        }
        var source = SourceOf(member.Type, value);
        if (member.Set is { } set)
            return (target, instance) => set(target, source(instance));
        if (value is not FieldValue.Items)
            throw new FormatException();
        return (target, instance) => Refill((IList)member.Get(target)!, (IList)source(instance)!);
    }

    Source SourceOf(Type type, FieldValue value) => value switch
    {
        FieldValue.Literal literal => Constant(Literals.Parse(type, literal.Text)),
        FieldValue.Asset asset => Constant(library.Find(asset.Archive, asset.Name, type)),
        FieldValue.TextId text => _ => Stage.Current.TryGet<ITextTable>()?.GetText(text.Id) ?? text.Id,
        FieldValue.Reference { Component: < 0 } reference => instance => instance.Nodes[reference.Node],
        FieldValue.Reference reference => instance => instance.Components[reference.Node][reference.Component],
        FieldValue.Items items => ListOf(type, items.Values),
        FieldValue.Record record => RecordOf(Nullable.GetUnderlyingType(type) ?? type, record.Fields),
        _ => Constant(null),
    };

    static Source Constant(object? value) => _ => value;

    Source ListOf(Type type, FieldValue[] values)
    {
        var itemType = Literals.ItemTypeOf(type) ?? throw new FormatException();
        var sources = Array.ConvertAll(values, value => SourceOf(itemType, value));
        return instance =>
        {
            var items = Array.CreateInstance(itemType, sources.Length);
            for (var i = 0; i < sources.Length; i++)
                items.SetValue(sources[i](instance), i);
            return type.IsInstanceOfType(items) ? items : Refill((IList)Activator.CreateInstance(type)!, items);
        };
    }

    Source RecordOf(Type type, FieldData[] fields)
    {
        var inner = SettersOf(type, fields);
        return instance => Fill(Activator.CreateInstance(type)!, inner, instance);
    }

    static object Fill(object target, List<Setter> setters, Instance instance)
    {
        foreach (var set in setters)
            set(target, instance);
        return target;
    }

    static IList Refill(IList list, IList items)
    {
        list.Clear();
        foreach (var item in items)
            list.Add(item);
        return list;
    }

    void Bind(SignalBase signal, FieldValue.Items listeners, Instance instance)
    {
        foreach (var (reference, operation, argument) in listeners.Values.OfType<FieldValue.Listener>())
        {
            if (instance.Components[reference.Node][reference.Component] is not { } target)
                continue;
            if (argument is null)
                signal.Bind(target, operation);
            else if (ParameterOf(target.GetType(), operation) is { } parameter)
                signal.Bind(target, operation, [Literals.Parse(parameter, argument)]);
            else
                WarnOutdated($"the operation {operation}");
        }
    }

    static Type? ParameterOf(Type component, string operation) => Operations.Of(component)[operation]
        .Select(method => method.GetParameters()).FirstOrDefault(parameters => parameters.Length == 1)?[0].ParameterType;
}
