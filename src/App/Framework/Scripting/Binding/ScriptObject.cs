using Lua;

namespace Vesk.App.Framework;

/// <summary>An object of the app in the hands of a script.</summary>
sealed class ScriptObject(object target, LuaTable metatable) : ILuaUserData
{
    public object Target { get; } = target;

    public LuaTable? Metatable { get; set; } = metatable;

    public static object? Unwrap(LuaValue value) =>
        value.Type == LuaValueType.UserData && value.TryRead<ScriptObject>(out var wrapper) ? wrapper.Target : null;
}

/// <summary>A class as a value: it offers the static members, is called to make an object, and names a component type.</summary>
sealed record ScriptClass(Type Type)
{
    public override string ToString() => Type.Name;
}
