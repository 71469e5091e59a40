/*
 * Picks the overload that suits a script's arguments best and calls it. CallBest has Match fit the
 * arguments to each signature in turn, and Match takes off the object and the class before Cost
 * adds up how badly the rest suit. The cheapest candidate goes through Convert and Invoke, and its
 * result returns to the script, followed by the values at the places in Outs.
 */
using System.Reflection;
using Lua;

namespace Vesk.App.Framework;

// Choosing among overloads and calling one.
sealed partial class ScriptBinder
{
    /// <summary>
    /// Arrays compare by reference, so a group is found again only when the very same array of
    /// overloads is passed in.
    /// </summary>
    readonly Dictionary<MemberInfo[], LuaFunction> methodGroups = [];

    LuaFunction MethodGroup(MemberInfo[] overloads) =>
        methodGroups.GetValueOrDefault(overloads) ?? (methodGroups[overloads] = NewMethodGroup(overloads));

    LuaFunction NewMethodGroup(MemberInfo[] overloads) =>
        Function(overloads[0].Name, call => CallBest(call, overloads, call.Arguments));

    int CallBest(LuaFunctionExecutionContext call, MemberInfo[] overloads, ReadOnlySpan<LuaValue> arguments)
    {
        var best = Candidate.None;
        foreach (var overload in overloads)
        {
            if (overload is not MethodBase method)
                continue;
            var candidate = Match(Signature.Of(method), arguments);
            // Only a lower cost wins: the first of equals stays, and a candidate that costs
            // Impossible or more never replaces None.
            if (candidate.Cost < best.Cost)
                best = candidate;
        }

        if (best.Signature is not { } chosen)
        {
            var given = string.Join(", ", arguments.ToArray().Select(Describe));
            throw new ScriptException($"{overloads[0].DeclaringType!.Name}.{overloads[0].Name} does not take ({given})");
        }

        var values = Convert(chosen, best.Arguments);
        // Reflection writes out values back into the array, so OutsOf must read it after the call.
        var result = ToLua(Invoke(chosen.Method, best.Instance, values));
        return chosen.Outs.Length == 0 ? call.Return(result) : call.Return([result, .. OutsOf(chosen, values)]);
    }

    IEnumerable<LuaValue> OutsOf(Signature signature, object?[] values) => signature.Outs.Select(place => ToLua(values[place]));

    /// <summary>A call reads: the object (unless the method is static), a class for a generic method, the arguments.</summary>
    static Candidate Match(Signature signature, ReadOnlySpan<LuaValue> arguments)
    {
        object? instance = null;
        if (signature.Method is MethodInfo { IsStatic: false } method)
        {
            instance = arguments.IsEmpty ? null : ScriptObject.Unwrap(arguments[0]);
            // Null is an instance of nothing, so a call without its object fits no instance
            // method. Constructors are no MethodInfo and skip this step.
            if (!method.DeclaringType!.IsInstanceOfType(instance))
                return Candidate.None;
            arguments = arguments[1..];
        }

        if (signature.Method.IsGenericMethodDefinition)
        {
            if (TakeClass(ref arguments) is not { } type || signature.For(type) is not { } closed)
                return Candidate.None;
            signature = closed;
        }

        return new Candidate(signature, instance, arguments, Cost(signature, arguments));
    }

    /// <summary>
    /// Takes out the first class, wherever it stands: (a, Class, b) leaves (a, b). Without a class
    /// it gives null, and the generic method is ruled out.
    /// </summary>
    static Type? TakeClass(ref ReadOnlySpan<LuaValue> arguments)
    {
        for (var index = 0; index < arguments.Length; index++)
        {
            if (ScriptObject.Unwrap(arguments[index]) is not ScriptClass named)
                continue;
            arguments = index == 0 ? arguments[1..] : (LuaValue[])[.. arguments[..index], .. arguments[(index + 1)..]];
            return named.Type;
        }

        return null;
    }

    /// <summary>
    /// For the parameters (string, int = 5), the call ("a") costs Exact + Near = 1. If the second
    /// were a required string, the nil in its place would make it 0 + 10 + 1 = 11.
    /// </summary>
    static int Cost(Signature signature, ReadOnlySpan<LuaValue> arguments)
    {
        var cost = 0;
        for (var next = 0; next < signature.Inputs.Length; next++)
        {
            var parameter = signature.Inputs[next];
            if (parameter.Rest is { } rest)
            {
                foreach (var argument in From(arguments, next))
                    cost += Cost(argument, rest);
                // A parameter that gathers the rest accepts any number of arguments, hence no
                // check for surplus ones; Loose lets an overload with fixed parameters go first.
                return cost + Loose;
            }

            // As everywhere in Lua, arguments left out are nil; an overload that needs none of them is preferred.
            cost += next < arguments.Length ? Cost(arguments[next], parameter.Type)
                : parameter.IsOptional ? Near
                : Loose + Cost(LuaValue.Nil, parameter.Type);
        }

        return signature.Inputs.Length < arguments.Length ? Impossible : cost;
    }

    /// <summary>
    /// Fills the array by position in the full parameter list. Places that no input claims stay
    /// null until the call fills them.
    /// </summary>
    object?[] Convert(Signature signature, ReadOnlySpan<LuaValue> arguments)
    {
        var values = signature.Count == 0 ? [] : new object?[signature.Count];
        for (var next = 0; next < signature.Inputs.Length; next++)
        {
            var parameter = signature.Inputs[next];
            values[parameter.Position] = parameter.Rest is { } rest ? ToArray(From(arguments, next).ToArray(), rest)
                : next < arguments.Length ? FromLua(arguments[next], parameter.Type)
                : parameter.Default;
        }

        return values;
    }

    /// <summary>
    /// After omitted optional parameters, first can lie beyond the end, where a plain slice would
    /// throw.
    /// </summary>
    static ReadOnlySpan<LuaValue> From(ReadOnlySpan<LuaValue> arguments, int first) =>
        first < arguments.Length ? arguments[first..] : [];

    readonly ref struct Candidate(Signature? signature, object? instance, ReadOnlySpan<LuaValue> arguments, int cost)
    {
        public static Candidate None => new(null, null, [], Impossible);

        public Signature? Signature => signature;

        public object? Instance => instance;

        public ReadOnlySpan<LuaValue> Arguments { get; } = arguments;

        public int Cost => cost;
    }
}
