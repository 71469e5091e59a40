/*
 * Compiles the values that point at other objects of the template: single references, lists of
 * children and the listeners of signals. FromText calls Listener, ListItems and Reference, and
 * they find their targets through DraftNode.Resolve, starting at the node being compiled. A target
 * is stored as the object's index, with the component's position in its list where a component is
 * meant.
 */
using System.Reflection;
using System.Text.RegularExpressions;

namespace Vesk.Pack;

sealed partial class FieldCompiler
{
    IEnumerable<FieldValue> ListItems(Type itemType, Setting item)
    {
        if (itemType == typeof(string) || item.Value is not ['#', .. var path, '*'])
            return [FromText(itemType, item)];
        return node.Resolve(path.Length > 1 ? path.TrimEnd('/') : path, item.Place).Children
            .Select(child => Reference(itemType, child, item));
    }

    static FieldValue Reference(Type type, DraftNode target, Setting setting)
    {
        if (type == typeof(Node) || type == typeof(object))
            return new FieldValue.Reference(target.Index);
        // The first component that fits the type is taken, in the order of the object's
        // components.
        var index = target.Components.FindIndex(component => type.IsAssignableFrom(component.Type));
        return index >= 0
            ? new FieldValue.Reference(target.Index, index)
            : throw new ContentException(setting.Place, $"{setting.Name} needs a {type.Name}, and '{target.Name}' has none");
    }

    FieldValue Listener(Type signal, Setting setting)
    {
        var parts = ListenerText().Match(setting.Value);
        if (!parts.Success)
        {
            throw new ContentException(setting.Place,
                $"'{setting.Value}' should be Operation, Operation(value) or #Object.Operation");
        }
        var operation = parts.Groups["operation"].Value;
        // "Close()" and "Close" mean the same: an empty pair of brackets gives no argument.
        var argument = parts.Groups["argument"] is { Length: > 0 } given ? given.Value : null;
        // With a path, that object alone is asked. Without one, the search runs from this object
        // outwards, and the nearest component that offers the operation gets the call.
        var owners = parts.Groups["path"] is { Success: true } path
            ? [node.Resolve(path.Value, setting.Place)]
            : node.SelfAndAncestors;
        var offers = (
            from owner in owners
            from component in owner.Components.Index()
            select (At: new FieldValue.Reference(owner.Index, component.Index), Methods: Operations.Of(component.Item.Type)))
                .ToList();
        if (offers.Find(offer => offer.Methods.Contains(operation)) is not ({ } target, { } methods))
        {
            throw ContentException.Unknown(setting.Place, "operation", operation,
                offers.SelectMany(o => o.Methods.Select(m => m.Key)));
        }
        return new FieldValue.Listener(target, operation, CheckedArgument(signal, methods[operation], argument, setting));
    }

    string? CheckedArgument(Type signal, IEnumerable<MethodInfo> overloads, string? argument, Setting setting)
    {
        // The first overload that fits decides. Without a written argument, it may take nothing or
        // one value that the signal's type argument can be assigned to: a signal of int fits a
        // parameter of int or object. With one, it must take a single parameter that can be read
        // from text.
        foreach (var parameters in overloads.Select(method => method.GetParameters()))
        {
            switch (parameters, argument)
            {
                case ([], null):
                case ([var value], null) when signal.GenericTypeArguments.Any(value.ParameterType.IsAssignableFrom):
                    return null;
                case ([var only], not null) when Literals.CanParse(only.ParameterType):
                    // The text is taken from the compiled literal, so a colour is resolved here as
                    // it is for a field. If it can't be read, this throws instead of trying the
                    // next overload.
                    return Literal(only.ParameterType, setting with { Value = argument }).Text;
            }
        }
        throw new ContentException(setting.Place, $"'{setting.Value}' doesn't fit {overloads.First()}");
    }

    [GeneratedRegex(@"^(#(?<path>.*)\.)?(?<operation>\w+)(\((?<argument>.*)\))?$")]
    private static partial Regex ListenerText();
}
