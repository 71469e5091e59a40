namespace Vesk.App.Framework;

/// <summary>Tells scripts whether an object is missing or destroyed, under each of the names that they use for it.</summary>
[Scriptable]
public static class EngoEngineObjectExtention
{
    public static bool IsNull(object? o) => o is null or Node { IsDestroyed: true } or Component { IsDestroyed: true };

    public static bool isNull(object? o) => IsNull(o);

    public static bool IsNil(object? o) => IsNull(o);

    public static bool isNil(object? o) => IsNull(o);

    public static bool IsDestroyed(object? o) => IsNull(o);

    public static bool isDestroyed(object? o) => IsNull(o);
}
