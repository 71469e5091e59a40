/*
 * Carries functions across the border in both directions. ToDelegate wraps a script function in a
 * delegate of the wanted type, using a maker that CompileMaker builds for that type, and
 * ToFunction turns a delegate into something a script can call. Both remember their results in
 * weak tables, so a script function that went out as a delegate comes back as itself.
 */
using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Runtime.CompilerServices;
using Lua;
using Forwarder = System.Func<object?[], object?>;

namespace Vesk.App.Framework;

// Script functions as delegates, and back.
sealed partial class ScriptBinder
{
    /// <summary>
    /// Shared by all binders, since a maker depends only on the delegate type; the forwarder handed
    /// to it brings in the environment.
    /// </summary>
    static readonly ConcurrentDictionary<Type, Func<Forwarder, Delegate>> DelegateMakers = new();

    // One function always gives the same delegate, so that a listener can be removed again.
    readonly ConditionalWeakTable<LuaFunction, Dictionary<Type, Delegate>> delegates = [];
    readonly ConditionalWeakTable<Delegate, LuaFunction> functions = [];

    Delegate ToDelegate(LuaFunction function, Type type)
    {
        var known = delegates.GetOrCreateValue(function);
        if (!known.TryGetValue(type, out var made))
        {
            var result = type.GetMethod("Invoke")!.ReturnType;
            known[type] = made = DelegateMakers.GetOrAdd(type, CompileMaker)(arguments =>
            {
                var first = env.Call(function, arguments).FirstOrDefault();
                // FromLua refuses nil for a bool, so truth is read directly: a listener that
                // returns nothing answers false.
                return result == typeof(void) ? null : result == typeof(bool) ? first.ToBoolean() : FromLua(first, result);
            });
            // Without this entry ToFunction would wrap the delegate anew instead of giving back
            // the script's own function.
            functions.Add(made, function);
        }

        return made;
    }

    LuaFunction ToFunction(Delegate action) => functions.GetValue(action, _ => Function("callback", call =>
    {
        var invoke = action.GetType().GetMethod("Invoke")!;
        return call.Return(ToLua(Invoke(invoke, action, Convert(Signature.Of(invoke), call.Arguments))));
    }));

    /// <summary>
    /// For a Func&lt;int, bool&gt; this builds: forwarder =&gt; (int a) =&gt; (bool)forwarder(new
    /// object[] { a }). Arguments are boxed because one forwarder shape serves all types.
    /// </summary>
    static Func<Forwarder, Delegate> CompileMaker(Type type)
    {
        var invoke = type.GetMethod("Invoke")!;
        var forwarder = Expression.Parameter(typeof(Forwarder));
        var parameters = invoke.GetParameters().Select(parameter => Expression.Parameter(parameter.ParameterType)).ToArray();
        var boxed = parameters.Select(parameter => Expression.Convert(parameter, typeof(object)));
        Expression body = Expression.Invoke(forwarder, Expression.NewArrayInit(typeof(object), boxed));
        if (invoke.ReturnType != typeof(void))
            body = Expression.Convert(body, invoke.ReturnType);
        return Expression.Lambda<Func<Forwarder, Delegate>>(Expression.Lambda(type, body, parameters), forwarder).Compile();
    }
}
