using System.Collections.Concurrent;
using System.Reflection;

namespace Vesk.Scene;

/// <summary>Finds a component's methods by name, private and inherited ones too.</summary>
public static class Operations
{
    const BindingFlags Declared =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly ConcurrentDictionary<Type, ILookup<string, MethodInfo>> known = new();

    public static ILookup<string, MethodInfo> Of(Type type) =>
        known.GetOrAdd(type, static type => All(type).ToLookup(method => method.Name));

    /// <summary>The method that takes these arguments, else one that takes none.</summary>
    internal static MethodInfo? Find(Type type, string name, object?[] arguments) =>
        Of(type)[name].FirstOrDefault(method => Takes(method, arguments))
        ?? Of(type)[name].FirstOrDefault(method => Takes(method, []));

    internal static object? Run(this MethodInfo method, Component target, object?[] arguments) =>
        method.Invoke(target, BindingFlags.DoNotWrapExceptions, null, method.GetParameters().Length == 0 ? [] : arguments, null);

    static bool Takes(MethodInfo method, object?[] arguments)
    {
        var parameters = method.GetParameters();
        return parameters.Length == arguments.Length && parameters.Zip(arguments)
            .All(pair => pair.Second == null || pair.First.ParameterType.IsInstanceOfType(pair.Second));
    }

    static IEnumerable<MethodInfo> All(Type type) =>
        type == typeof(Component) || type.BaseType == null ? [] : type.GetMethods(Declared).Concat(All(type.BaseType));
}
