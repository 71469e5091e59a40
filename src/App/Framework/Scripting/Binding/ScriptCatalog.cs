/*
 * Reflects over this assembly and the scene types when first used, then answers from frozen or
 * cached tables. Find turns a name into a type; Lookup turns a type, a member name and a static
 * flag into candidate members, which Collect gathers along the base classes and OpenMembers
 * filters. Static fields initialise in textual order, and ByName and Extensions read OpenTypes, so
 * OpenTypes must stay above them.
 */
using System.Collections.Concurrent;
using System.Collections.Frozen;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vesk.App.Framework;

/// <summary>The allow-list: which classes scripts know by name, and which of their members they reach.</summary>
static class ScriptCatalog
{
    /// <summary>
    /// DeclaredOnly matters because Lineage visits the base classes itself; without it an inherited
    /// member would be collected again at each level.
    /// </summary>
    const BindingFlags Declared =
        BindingFlags.Public | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    static readonly FrozenSet<Type> OpenTypes =
        typeof(ScriptCatalog).Assembly.GetTypes().Where(IsMarked).Concat(SceneBindings.Types).ToFrozenSet();

    /// <summary>
    /// A panel is named here even when unmarked, but that alone opens none of its members. Open
    /// types come first, so DistinctBy lets them win a name clash with a panel.
    /// </summary>
    static readonly FrozenDictionary<string, Type> ByName = OpenTypes
        .Concat(typeof(Panel).Assembly.GetExportedTypes().Where(type => type.IsSubclassOf(typeof(Panel))))
        .Where(type => !type.IsNested && !type.IsGenericTypeDefinition)
        .DistinctBy(NameOf)
        .ToFrozenDictionary(NameOf);

    static readonly MethodInfo[] Extensions =
        [.. OpenTypes.SelectMany(OpenMembers).OfType<MethodInfo>().Where(method => method.IsDefined(typeof(ExtensionAttribute)))];

    static readonly ConcurrentDictionary<(Type, bool), FrozenDictionary<string, MemberInfo[]>> Members = new();

    public static Type? Find(string name) => ByName.GetValueOrDefault(name);

    /// <summary>The members of that name, those of the most derived class first. The first letter may be written small.</summary>
    public static MemberInfo[] Lookup(Type type, string name, bool isStatic)
    {
        var members = Members.GetOrAdd((type, isStatic), key => Collect(key.Item1, key.Item2));
        // An exact match wins: "addListener" falls back to "AddListener" only if no member has the
        // small-letter name. The length test protects name[0] from an empty name.
        return members.GetValueOrDefault(name)
            ?? (name.Length > 0 ? members.GetValueOrDefault(char.ToUpperInvariant(name[0]) + name[1..]) : null)
            ?? [];
    }

    static FrozenDictionary<string, MemberInfo[]> Collect(Type type, bool isStatic)
    {
        // Generic types of the assembly are in OpenTypes as definitions, so a closed one is
        // reduced first. Base constructors are left out, since they would make an object of the
        // base class.
        var members = Lineage(type)
            .Where(owner => OpenTypes.Contains(Definition(owner)))
            .SelectMany(OpenMembers)
            .Where(member => IsStatic(member) == isStatic && (member is not ConstructorInfo || member.DeclaringType == type));
        // Appended last, so a type's own member comes before an extension method of the same name;
        // GroupBy keeps that order.
        if (!isStatic)
            members = members.Concat(Extensions.Where(method => Extends(method, type)));
        return members.GroupBy(member => member.Name).ToFrozenDictionary(group => group.Key, group => group.ToArray());
    }

    static IEnumerable<MemberInfo> OpenMembers(Type type)
    {
        var ofScene = SceneBindings.Types.Contains(Definition(type));
        var whole = type.IsDefined(typeof(ScriptableAttribute), false);
        return type.GetMembers(Declared).Where(member => CanCross(member) && (ofScene
            ? SceneBindings.Allows(member)
            : member.IsDefined(typeof(ScriptableAttribute)) || (whole && !member.IsDefined(typeof(NotScriptableAttribute)))));
    }

    /// <summary>
    /// Property accessors are special names and drop out, while operators and constructors stay.
    /// One parameter or result that is a span, a pointer or a Task rules out the whole method.
    /// </summary>
    static bool CanCross(MemberInfo member) => member switch
    {
        MethodBase method => (!method.IsSpecialName || method is ConstructorInfo || method.Name.StartsWith("op_"))
            && method.GetParameters().All(parameter => CanCross(parameter.ParameterType))
            && (method is not MethodInfo { ReturnType: var result } || CanCross(result)),
        PropertyInfo property => CanCross(property.PropertyType),
        Type type => !type.IsByRefLike && !type.IsPointer && !typeof(Task).IsAssignableFrom(type),
        _ => member is FieldInfo,
    };

    static bool IsMarked(Type type) =>
        type.IsDefined(typeof(ScriptableAttribute), false)
        || type.GetMembers(Declared).Any(member => member is not Type && member.IsDefined(typeof(ScriptableAttribute), false));

    /// <summary>
    /// CanCross has already removed events, so what is left for the final cast is a field.
    /// </summary>
    static bool IsStatic(MemberInfo member) => member switch
    {
        ConstructorInfo or Type => true,
        MethodInfo method => method.IsStatic,
        PropertyInfo property => property.GetAccessors()[0].IsStatic,
        _ => ((FieldInfo)member).IsStatic,
    };

    static bool Extends(MethodInfo method, Type type) => method.GetParameters()[0].ParameterType.IsAssignableFrom(type);

    static string NameOf(Type type) => type.GetCustomAttribute<ScriptableAttribute>(false)?.Name ?? type.Name;

    static Type Definition(Type type) => type.IsGenericType ? type.GetGenericTypeDefinition() : type;

    static IEnumerable<Type> Lineage(Type? type)
    {
        for (; type is not null; type = type.BaseType)
            yield return type;
    }
}
