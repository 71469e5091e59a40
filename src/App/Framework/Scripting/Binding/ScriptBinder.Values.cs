/*
 * Converts single values between Lua and .NET and rates how well they fit. ToLua chooses by the
 * kind of the value, while FromLua is led by the wanted type and first asks Cost whether the
 * conversion is possible. The same Cost ranks overloads, so the two must stay in step: whatever
 * Cost admits, FromLua has to be able to convert. Lists and maps are converted item by item
 * through the same two methods.
 */
using System.Collections;
using System.Globalization;
using System.Runtime.CompilerServices;
using Lua;

namespace Vesk.App.Framework;

// Values on their way across. Enumerations travel as their names; lists, maps and JSON as copies in tables.
sealed partial class ScriptBinder
{
    // How well a value suits a parameter; the overload with the lowest sum is called.
    const int Exact = 0;
    const int Near = 1;
    const int Loose = 10;
    /// <summary>
    /// Far above what Loose and Near add up to in an ordinary call, so a single unfit argument
    /// rules out the whole overload.
    /// </summary>
    const int Impossible = 100_000;

    /// <summary>
    /// Keyed by reference: an object keeps one wrapper while it lives, instead of getting a new one
    /// at each crossing.
    /// </summary>
    readonly ConditionalWeakTable<object, ScriptObject> wrappers = [];

    /// <summary>
    /// The order of the cases counts. An enum also passes as a number and must be caught before,
    /// and strings and maps are sequences too. A byte array is wrapped whole rather than copied
    /// into a table, and a struct gets a new wrapper each time.
    /// </summary>
    public LuaValue ToLua(object? value) => value switch
    {
        null => LuaValue.Nil,
        LuaValue own => own,
        LuaTable table => table,
        LuaFunction function => function,
        bool flag => flag,
        string or char or Enum => value.ToString()!,
        IConvertible number when IsNumber(value.GetType()) => number.ToDouble(CultureInfo.InvariantCulture),
        Delegate action => ToFunction(action),
        JsonTree json => ScriptJson.ToLua(json),
        IDictionary map => ToTable(map),
        IEnumerable items and not byte[] => ToTable(items.Cast<object?>()),
        ValueType => new LuaValue(new ScriptObject(value, metatable)),
        _ => new LuaValue(wrappers.GetOrAdd(value, static (target, table) => new ScriptObject(target, table), metatable)),
    };

    public object? FromLua(LuaValue value, Type type)
    {
        // Later steps rely on this check. ChangeType, for one, would round 2.5 to 2 for an int,
        // where Cost refuses it.
        if (Cost(value, type) >= Impossible)
            throw new ScriptException($"{Describe(value)} is no {type.Name}");
        if (type == typeof(LuaValue))
            return value;
        type = Nullable.GetUnderlyingType(type) ?? type;
        // Comes before the switch because text, numbers and tables alike can become a tree; nil
        // stays null.
        if (type == typeof(JsonTree) && value.Type != LuaValueType.Nil)
            return ScriptJson.ToTree(value);
        return value.Type switch
        {
            LuaValueType.Nil => null,
            LuaValueType.Boolean => value.ToBoolean(),
            LuaValueType.Number => FromNumber(value.Read<double>(), type),
            LuaValueType.String => FromText(value.Read<string>(), type),
            LuaValueType.Function when type.IsSubclassOf(typeof(Delegate)) => ToDelegate(value.Read<LuaFunction>(), type),
            LuaValueType.Function => value.Read<LuaFunction>(),
            LuaValueType.Table => FromTable(value.Read<LuaTable>(), type),
            _ when type == typeof(Type) && ScriptObject.Unwrap(value) is ScriptClass named => named.Type,
            _ => ScriptObject.Unwrap(value),
        };
    }

    static int Cost(LuaValue value, Type type)
    {
        if (type == typeof(LuaValue) || type == typeof(object))
            return Loose;
        // Nil suits references and nullable values. Type is excepted, so a misspelt class name,
        // which reads as nil, is refused instead of passing as null.
        if (value.Type == LuaValueType.Nil)
            return type == typeof(Type) || (type.IsValueType && Nullable.GetUnderlyingType(type) == null) ? Impossible : Near;
        type = Nullable.GetUnderlyingType(type) ?? type;
        return value.Type switch
        {
            LuaValueType.Boolean when type == typeof(bool) => Exact,
            LuaValueType.Number when NumberCost(value.Read<double>(), type) is < Impossible and var cost => cost,
            LuaValueType.String when type == typeof(string) => Exact,
            LuaValueType.String when type.IsEnum => Enum.IsDefined(type, value.Read<string>()) ? Near : Impossible,
            LuaValueType.String when type == typeof(Color) => Near,
            LuaValueType.String when type == typeof(char) => value.Read<string>().Length == 1 ? Near : Impossible,
            LuaValueType.Function when type == typeof(LuaFunction) => Exact,
            LuaValueType.Function => type.IsSubclassOf(typeof(Delegate)) ? Near : Impossible,
            LuaValueType.Table when type == typeof(LuaTable) => Exact,
            LuaValueType.Table when type == typeof(Vector2) || ItemType(type) != null || IsMap(type) => Near,
            LuaValueType.UserData => ObjectCost(ScriptObject.Unwrap(value), type),
            _ => type == typeof(JsonTree) ? Loose : Impossible,
        };
    }

    /// <summary>
    /// Steers between number overloads: 3 costs 0 for an int, 1 for a float and 10 for a string,
    /// while 2.5 costs 0 for a float and cannot become an int.
    /// </summary>
    static int NumberCost(double number, Type type)
    {
        if (type == typeof(double) || type == typeof(float))
            return double.IsInteger(number) ? Near : Exact;
        if (type == typeof(string))
            return Loose;
        if (!double.IsInteger(number))
            return Impossible;
        // Must precede IsNumber, which takes an enum for its underlying type. Only defined values
        // pass, so a combination of flags without a name of its own is refused.
        if (type.IsEnum)
            return Enum.IsDefined(type, Enum.ToObject(type, (long)number)) ? Near : Impossible;
        return IsNumber(type) ? Exact : Impossible;
    }

    static int ObjectCost(object? target, Type type) =>
        target?.GetType() == type || (target is ScriptClass && type == typeof(Type)) ? Exact
        : type.IsInstanceOfType(target) ? Near
        : Impossible;

    /// <summary>
    /// Cost does not look at ranges, so a number too large for its type, such as 300 for a byte,
    /// raises an OverflowException here.
    /// </summary>
    static object FromNumber(double number, Type type) =>
        type.IsEnum ? Enum.ToObject(type, (long)number) : System.Convert.ChangeType(number, type, CultureInfo.InvariantCulture);

    static object FromText(string text, Type type) =>
        type.IsEnum ? Enum.Parse(type, text)
        : type == typeof(Color) ? Color.Parse(text)
        : type == typeof(char) ? text[0]
        : text;

    object FromTable(LuaTable table, Type type)
    {
        if (type == typeof(Vector2))
            return new Vector2(table[1].Read<float>(), table[2].Read<float>());
        if (IsMap(type))
        {
            var map = (IDictionary)Activator.CreateInstance(type)!;
            foreach (var (key, value) in table)
                map[FromLua(key, type.GenericTypeArguments[0])!] = FromLua(value, type.GenericTypeArguments[1]);
            return map;
        }
        // Reached when the table itself is wanted, as a LuaTable or as a plain object.
        if (ItemType(type) is not { } item)
            return table;
        var array = ToArray(ScriptJson.Items(table), item);
        // An array already serves for arrays and for interfaces such as IReadOnlyList<int>; a
        // List<int> is constructed from it. Being typed as Array, it counts as one constructor
        // argument and is not spread out.
        return type.IsInstanceOfType(array) ? array : Activator.CreateInstance(type, array)!;
    }

    Array ToArray(IEnumerable<LuaValue> values, Type item)
    {
        var items = values.ToList();
        var array = Array.CreateInstance(item, items.Count);
        foreach (var (index, value) in items.Index())
            array.SetValue(FromLua(value, item), index);
        return array;
    }

    /// <summary>
    /// Lua counts from 1. A null item leaves its index empty: "a", null, "b" fill 1 and 3.
    /// </summary>
    LuaTable ToTable(IEnumerable<object?> items)
    {
        var table = new LuaTable();
        foreach (var (index, item) in items.Index())
            table[index + 1] = ToLua(item);
        return table;
    }

    LuaTable ToTable(IDictionary map)
    {
        var table = new LuaTable();
        foreach (DictionaryEntry entry in map)
            table[ToLua(entry.Key)] = ToLua(entry.Value);
        return table;
    }

    /// <summary>
    /// Gives int for int[], List&lt;int&gt; and IEnumerable&lt;int&gt;, but null for
    /// HashSet&lt;int&gt;, to which no list can be assigned.
    /// </summary>
    static Type? ItemType(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.GenericTypeArguments is [var item] && type.IsAssignableFrom(typeof(List<>).MakeGenericType(item)) ? item
        : null;

    /// <summary>
    /// Only the class itself counts, not its interfaces, because FromTable has to create an
    /// instance.
    /// </summary>
    static bool IsMap(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Dictionary<,>);

    /// <summary>
    /// The range of type codes leaves out bool and char below it, and dates and strings above it.
    /// </summary>
    static bool IsNumber(Type type) => Type.GetTypeCode(type) is >= TypeCode.SByte and <= TypeCode.Decimal;

    static string Describe(LuaValue value) => value.Type switch
    {
        LuaValueType.String => $"\"{value}\"",
        LuaValueType.Number => value.ToString(),
        _ => ScriptObject.Unwrap(value)?.GetType().Name ?? value.TypeToString(),
    };
}
