using System.Reflection;
using Lua;

namespace Vesk.App.Framework;

// Choosing among overloads and calling one.
sealed partial class ScriptBinder
{
    readonly Dictionary<MemberInfo[], LuaFunction> methodGroups = [];

    LuaFunction MethodGroup(MemberInfo[] overloads)
    {
        if (!methodGroups.TryGetValue(overloads, out var function))
            methodGroups[overloads] = function = Function(overloads[0].Name, call => CallBest(call, overloads, call.Arguments));
        return function;
    }

    int CallBest(LuaFunctionExecutionContext call, MemberInfo[] overloads, ReadOnlySpan<LuaValue> arguments)
    {
        Candidate? best = null;
        foreach (var overload in overloads)
        {
            if (overload is MethodBase method && Match(method, arguments) is { } candidate && !(best?.Cost <= candidate.Cost))
                best = candidate;
        }

        if (best is not { } chosen)
        {
            var given = string.Join(", ", arguments.ToArray().Select(Describe));
            throw new ScriptException($"{overloads[0].DeclaringType!.Name}.{overloads[0].Name} does not take ({given})");
        }

        var parameters = chosen.Method.GetParameters();
        var values = Convert(parameters, chosen.Arguments);
        var result = Invoke(chosen.Method, chosen.Instance, values);
        var outs = parameters.Where(parameter => parameter.IsOut).Select(parameter => values[parameter.Position]);
        return call.Return([.. outs.Prepend(result).Select(ToLua)]);
    }

    /// <summary>A call reads: the object (unless the method is static), a class for a generic method, the arguments.</summary>
    static Candidate? Match(MethodBase method, ReadOnlySpan<LuaValue> given)
    {
        var arguments = new List<LuaValue>(given.ToArray());
        object? instance = null;
        if (method is MethodInfo { IsStatic: false })
        {
            instance = arguments.Count > 0 ? ScriptObject.Unwrap(arguments[0]) : null;
            if (!method.DeclaringType!.IsInstanceOfType(instance))
                return null;
            arguments.RemoveAt(0);
        }

        if (method is MethodInfo { IsGenericMethodDefinition: true } generic)
        {
            if (Close(generic, arguments) is not { } closed)
                return null;
            method = closed;
        }

        var cost = Cost(method.GetParameters(), arguments);
        return cost < Impossible ? new Candidate(method, instance, arguments, cost) : null;
    }

    static MethodInfo? Close(MethodInfo generic, List<LuaValue> arguments)
    {
        var named = arguments.FindIndex(argument => ScriptObject.Unwrap(argument) is ScriptClass);
        if (named < 0 || generic.GetGenericArguments() is not [var slot])
            return null;
        var type = ((ScriptClass)ScriptObject.Unwrap(arguments[named])!).Type;
        var needsNew = slot.GenericParameterAttributes.HasFlag(GenericParameterAttributes.DefaultConstructorConstraint);
        if (!slot.GetGenericParameterConstraints().All(type.IsAssignableTo) || (needsNew && type.IsAbstract))
            return null;
        arguments.RemoveAt(named);
        return generic.MakeGenericMethod(type);
    }

    static int Cost(ParameterInfo[] parameters, List<LuaValue> arguments)
    {
        var cost = 0;
        var next = 0;
        foreach (var parameter in parameters.Where(parameter => !parameter.IsOut))
        {
            if (RestType(parameter) is { } rest)
                return cost + Loose + arguments.Skip(next).Sum(argument => Cost(argument, rest));
            // As everywhere in Lua, arguments left out are nil; an overload that needs none of them is preferred.
            cost += next < arguments.Count ? Cost(arguments[next], parameter.ParameterType)
                : parameter.HasDefaultValue ? Near
                : Loose + Cost(LuaValue.Nil, parameter.ParameterType);
            next++;
        }

        return next < arguments.Count ? Impossible : cost;
    }

    object?[] Convert(ParameterInfo[] parameters, List<LuaValue> arguments)
    {
        var values = new object?[parameters.Length];
        var next = 0;
        foreach (var parameter in parameters.Where(parameter => !parameter.IsOut))
        {
            values[parameter.Position] = RestType(parameter) is { } rest ? ToArray(arguments.Skip(next), rest)
                : next < arguments.Count ? FromLua(arguments[next], parameter.ParameterType)
                : parameter.HasDefaultValue ? parameter.DefaultValue
                : null;
            next++;
        }

        return values;
    }

    static Type? RestType(ParameterInfo parameter) =>
        parameter.IsDefined(typeof(ParamArrayAttribute)) ? parameter.ParameterType.GetElementType() : null;

    readonly record struct Candidate(MethodBase Method, object? Instance, List<LuaValue> Arguments, int Cost);
}
