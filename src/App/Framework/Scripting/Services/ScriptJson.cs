using Lua;

namespace Vesk.App.Framework;

/// <summary>JSON for scripts, who see it as tables.</summary>
[Scriptable("Json")]
static class ScriptJson
{
    // A table that contains itself would otherwise take the whole process down.
    const int DeepestNesting = 64;

    /// <summary>Nil when the text is no JSON.</summary>
    public static JsonTree Decode(string text) => JsonTree.Parse(text);

    public static string Encode(JsonTree? value) => value?.ToString() ?? "null";

    internal static LuaValue ToLua(JsonTree json)
    {
        if (!json.IsObject && !json.IsArray)
            return json.IsBool ? json.AsBool : json.IsNumber ? json.AsDouble : json.IsText ? json.Text : LuaValue.Nil;
        var table = new LuaTable();
        foreach (var (key, value) in json.Members)
            table[key] = ToLua(value);
        foreach (var (index, item) in json.Index())
            table[index + 1] = ToLua(item);
        return table;
    }

    internal static JsonTree ToTree(LuaValue value, int depth = 0) => value.Type switch
    {
        _ when depth > DeepestNesting => throw new ScriptException("the table is nested too deeply for JSON"),
        LuaValueType.Boolean => value.ToBoolean(),
        LuaValueType.Number => value.Read<double>(),
        LuaValueType.String => value.Read<string>(),
        LuaValueType.Table => ToTree(value.Read<LuaTable>(), depth + 1),
        _ => JsonTree.Missing,
    };

    internal static IEnumerable<LuaValue> Items(LuaTable table) =>
        Enumerable.Range(1, table.ArrayLength).Select(index => table[index]);

    static JsonTree ToTree(LuaTable table, int depth)
    {
        if (table.ArrayLength > 0)
            return JsonTree.NewArray(Items(table).Select(item => ToTree(item, depth)));
        var members = new JsonTree();
        foreach (var (key, value) in table)
            members[key.ToString()] = ToTree(value, depth);
        return members;
    }
}
