using Lua;

namespace Vesk.App.Framework;

/// <summary>The script host: it owns the run's one environment and the scripts of the package.</summary>
public sealed partial class LuaUtils : Component
{
    public static LuaUtils? instance => Stage.Current.Live<LuaUtils>();

    /// <summary>Whether a package has been read.</summary>
    public static bool HasScripts => Run.Scripts != null;

    static State Run => Stage.Current.Shared<State>();

    public static LuaEnv GetLuaEnv()
    {
        if (Run.Env is { } known)
            return known;
        Stage.Current.Root.AddChild("LuaUtils").Add<LuaUtils>();
        Run.Env = new LuaEnv(LoadRequiredLua);
        SetConsts();
        return Run.Env;
    }

    /// <summary>Calls a global function of the scripts, such as "ToTopPanel" or "MusicalityMapPanel.HideWidget".</summary>
    public static LuaValue[] CallGlobal(string function, params object?[] arguments) =>
        GetLuaEnv().Find(function) is { Type: not LuaValueType.Nil } found
            ? GetLuaEnv().Call(found, arguments)
            : throw new ScriptException($"The scripts define no function {function}.");

    /// <summary>Loads a module and returns the global table that it defines under its own name.</summary>
    public static LuaTable Require(string module)
    {
        CallGlobal("require", module);
        return GetLuaEnv().Global[module].TryRead<LuaTable>(out var table)
            ? table
            : throw new ScriptException($"{module}.lua defines no global table {module}.");
    }

    /// <summary>Replaces the scripts with those of an unpacked package document.</summary>
    public static void SetScripts(JsonTree package)
    {
        var scripts = new Dictionary<string, string>();
        foreach (var script in package["scripts"])
        {
            var name = script["fileName"].Text;
            if (scripts.ContainsKey(name))
                Logger.Error("error", $"Duplicate script name:{name}");
            scripts[name] = script["content"].Text;
        }
        Run.Scripts = scripts;
    }

    public static string GetScript(string scriptFileName) =>
        Run.Scripts?.GetValueOrDefault(scriptFileName.ToLowerInvariant()) ?? "";

    /// <summary>Only the last part of a dotted or slashed module name counts, in any letter case.</summary>
    public static string? LoadRequiredLua(string required) =>
        Run.Scripts?.GetValueOrDefault(required[(required.LastIndexOfAny(['.', '/']) + 1)..].ToLowerInvariant());

    public static void SetConsts()
    {
        var globals = GetLuaEnv().Global;
        var servers = UConfig.GetServerConfig();
        globals["AppConst"] = new LuaTable
        {
            ["GameServer"] = servers["GameServer"].Text,
            ["LogServer"] = servers["LogServer"].Text,
            ["commonHeader"] = CommonHeader.GetHeader(),
        };
        globals["ENGO_EDITOR"] = false;
        globals["ENGO_IOS"] = false;
        globals["ENGO_ANDROID"] = true;
    }

    public static void Dispose()
    {
        Run.Env?.Dispose();
        Run.Env = null;
        instance?.Node.Destroy();
    }

    sealed class State
    {
        public LuaEnv? Env;
        public Dictionary<string, string>? Scripts;
    }
}
