using Lua;

namespace Vesk.App.Framework;

/// <summary>Runs the scripts of the package.</summary>
public static class LubindExtensions
{
    /// <summary>A script that the package lacks does nothing.</summary>
    public static LuaValue[] DoFile(this LuaEnv env, string fileName) =>
        env.DoString(LuaUtils.GetScript(fileName), $"{fileName}.lua");
}
