using System.Collections.Concurrent;
using System.Reflection;

namespace Vesk.App.Framework;

/// <summary>What a call needs to know of a method. Reflection is asked once, since scripts call in every frame.</summary>
sealed class Signature
{
    static readonly ConcurrentDictionary<MethodBase, Signature> Known = new();

    readonly ConcurrentDictionary<Type, Signature?> closed = new();

    Signature(MethodBase method)
    {
        Method = method;
        var parameters = method.GetParameters();
        Count = parameters.Length;
        Inputs = [.. parameters.Where(parameter => !parameter.IsOut).Select(Parameter.Of)];
        Outs = [.. parameters.Where(parameter => parameter.IsOut).Select(parameter => parameter.Position)];
    }

    public MethodBase Method { get; }

    public int Count { get; }

    public Parameter[] Inputs { get; }

    /// <summary>The positions of the parameters that become further results.</summary>
    public int[] Outs { get; }

    public static Signature Of(MethodBase method) => Known.GetOrAdd(method, each => new Signature(each));

    /// <summary>A generic method for that class, or null if it doesn't take it.</summary>
    public Signature? For(Type type) => closed.GetOrAdd(type, Close, (MethodInfo)Method);

    static Signature? Close(Type type, MethodInfo generic)
    {
        if (generic.GetGenericArguments() is not [var slot])
            return null;
        var needsNew = slot.GenericParameterAttributes.HasFlag(GenericParameterAttributes.DefaultConstructorConstraint);
        return slot.GetGenericParameterConstraints().All(type.IsAssignableTo) && !(needsNew && type.IsAbstract)
            ? new Signature(generic.MakeGenericMethod(type))
            : null;
    }

    /// <param name="Rest">The type of its items, if it takes all remaining arguments.</param>
    public sealed record Parameter(int Position, Type Type, Type? Rest, bool IsOptional, object? Default)
    {
        public static Parameter Of(ParameterInfo info) => new(info.Position, info.ParameterType,
            info.IsDefined(typeof(ParamArrayAttribute)) ? info.ParameterType.GetElementType() : null,
            info.HasDefaultValue, info.HasDefaultValue ? info.DefaultValue : null);
    }
}
