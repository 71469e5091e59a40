using System.Diagnostics;
using Lua;
using Lua.Runtime;
using Lua.Standard;

namespace Vesk.App.Framework;

/// <summary>
/// A Lua interpreter that reaches the scriptable classes and the modules it is given, and neither files nor processes.
/// </summary>
public sealed class LuaEnv : IDisposable
{
    readonly LuaState state = LuaState.Create();
    readonly Dictionary<string, LuaValue> modulesBySource = [];
    readonly ScriptBinder binder;

    /// <param name="findModule">The source of a module for <c>require</c>, or null.</param>
    public LuaEnv(Func<string, string?> findModule)
    {
        state.OpenBasicLibrary();
        state.OpenBitwiseLibrary();
        state.OpenCoroutineLibrary();
        state.OpenMathLibrary();
        state.OpenStringLibrary();
        state.OpenTableLibrary();
        Global["loadfile"] = Global["dofile"] = LuaValue.Nil;
        Global["require"] =
            ScriptBinder.Function("require", call => call.Return(Require(call.GetArgument<string>(0), findModule)));
        Global["print"] = ScriptBinder.Function("print", call =>
        {
            AppLog.Info(string.Join('\t', call.Arguments.ToArray().Select(value => ScriptObject.Unwrap(value) ?? value)));
            return call.Return();
        });
        binder = new ScriptBinder(this);
        binder.Install(Global);
        Call(Find("math.randomseed"), Stage.Current.Random.Next());
    }

    public LuaTable Global => state.Environment;

    /// <summary>Runs source text. Values never belong in it: pass them to <see cref="Call"/>.</summary>
    public LuaValue[] DoString(string source, string chunkName = "chunk") =>
        Guarded(() => state.CallAsync(state.Load(source, $"@{chunkName}"), []));

    public LuaValue[] Call(LuaValue function, params object?[] arguments)
    {
        var values = Array.ConvertAll(arguments, ToLua);
        return Guarded(() => state.CallAsync(function, values));
    }

    /// <summary>Runs a function as a coroutine, from one yield to the next, and gives what it yields.</summary>
    public IEnumerable<LuaValue> Iterate(LuaFunction body)
    {
        var coroutine = state.CreateCoroutine(body, false);
        var results = new LuaStack(2);
        while (true)
        {
            results.Clear();
            Guarded(() => coroutine.ResumeAsync(results));
            if (!coroutine.CanResume)
                yield break;
            yield return results.Count > 1 ? results[1] : LuaValue.Nil;
        }
    }

    /// <summary>What the scripts keep under a name such as "Table.field"; nil when any part is missing.</summary>
    public LuaValue Find(string path) => path.Split('.')
        .Aggregate((LuaValue)Global, (owner, name) => owner.TryRead<LuaTable>(out var table) ? table[name] : LuaValue.Nil);

    /// <summary>A field as a script would read it, inherited ones too.</summary>
    public LuaValue Index(LuaValue owner, string name) => Guarded(() => state.GetTableAsync(owner, name));

    public LuaValue ToLua(object? value) => binder.ToLua(value);

    public T FromLua<T>(LuaValue value) => (T)binder.FromLua(value, typeof(T))!;

    public void Dispose() => state.Dispose();

    // The library's own "require" searches the disk, and runs a module that returns nothing again each time.
    // Here a module runs once, under whichever name it is asked for, until an update changes it.
    LuaValue Require(string name, Func<string, string?> findModule)
    {
        var source = findModule(name) ?? throw new ScriptException($"module '{name}' not found");
        if (!modulesBySource.TryAdd(source, true))
            return modulesBySource[source];
        try
        {
            if (DoString(source, $"{name}.lua") is [{ Type: not LuaValueType.Nil } result, ..])
                modulesBySource[source] = result;
            return modulesBySource[source];
        }
        catch (ScriptException)
        {
            modulesBySource.Remove(source);
            throw;
        }
    }

    // The interpreter is asynchronous in form only: nothing that is bound ever waits.
    T Guarded<T>(Func<ValueTask<T>> run)
    {
        var height = state.Stack.Count;
        try
        {
            var answer = run();
            Debug.Assert(answer.IsCompleted);
            return answer.GetAwaiter().GetResult();
        }
        catch (Exception failure) when (failure is LuaRuntimeException or LuaCompileException or LuaParseException)
        {
            // A failed call leaves its values on the stack, which would overflow in the end.
            state.Stack.PopUntil(height);
            throw new ScriptException(failure.Message.Replace("Lua-CSharp: ", ""), failure.InnerException);
        }
    }
}
