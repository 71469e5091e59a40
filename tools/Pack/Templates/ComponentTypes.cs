/*
 * Indexes the concrete, non-generic subclasses of Component by their short names, so that Find can
 * turn an element's name into a type. Types from different namespaces may share a short name,
 * which is why a lookup holds them and Find refuses an ambiguous one.
 */
using System.Reflection;

namespace Vesk.Pack;

/// <summary>The components that templates can name.</summary>
sealed class ComponentTypes(IEnumerable<Assembly> assemblies)
{
    readonly ILookup<string, Type> types = assemblies.SelectMany(assembly => assembly.GetTypes())
        .Where(type => type.IsSubclassOf(typeof(Component)) && !type.IsAbstract && !type.IsGenericType)
        .ToLookup(type => type.Name);

    /// <summary>
    /// Gives "Namespace.Type, Assembly", cutting version and key off the assembly's name.
    /// </summary>
    public static string PackedName(Type type) => $"{type.FullName}, {type.Assembly.FullName!.Split(',')[0]}";

    public Type Find(Element element) => types[element.Name].ToList() switch
    {
        [] => throw ContentException.Unknown(element.Place, "component", element.Name, types.Select(group => group.Key)),
        [var type] when type.GetConstructor(Type.EmptyTypes) is not null => type,
        [_] => throw new ContentException(element.Place, $"{element.Name} needs a public constructor without parameters"),
        var several => throw new ContentException(element.Place, $"{element.Name} could be {string.Join(" or ", several)}"),
    };
}
