using System.Collections;
using Lua;

namespace Vesk.App.Framework;

/// <summary>What scripts can do with any object of the scene, beside its own operations.</summary>
[Scriptable]
static class ScriptNodes
{
    public static Node? Find(this Node node, string path) => node.Find(path);

    /// <summary>Calls a function once after a time, unless the object is destroyed by then.</summary>
    public static Routine After(this Node node, double seconds, Action action) => node.GetOrAdd<Runner>().After(seconds, action);

    /// <summary>
    /// Runs a function across frames. It may yield nothing (one frame), seconds, a function (until that returns true),
    /// or a tween, a request or a routine.
    /// </summary>
    public static Routine StartCoroutine(this Node node, LuaFunction body) => node.GetOrAdd<Runner>().StartRoutine(Steps(body));

    static IEnumerator Steps(LuaFunction body)
    {
        var env = LuaUtils.GetLuaEnv();
        foreach (var yielded in env.Iterate(body))
        {
            yield return yielded.Type switch
            {
                LuaValueType.Number => Wait.Seconds(yielded.Read<double>()),
                LuaValueType.Function => Wait.Until(env.FromLua<Func<bool>>(yielded)),
                _ => env.FromLua<object?>(yielded),
            };
        }
    }

    sealed class Runner : Component;
}
