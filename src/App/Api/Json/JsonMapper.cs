using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;

namespace Vesk.App.Api;

/// <summary>Maps between JSON trees and records of public fields, taking numbers and flags for texts and the reverse.</summary>
static class JsonMapper
{
    static readonly ConcurrentDictionary<Type, FieldInfo[]> Fields = new();

    /// <summary>The public instance fields of a type in the order of their declaration.</summary>
    public static FieldInfo[] FieldsOf(Type type) => Fields.GetOrAdd(
        type,
        static type => [.. type.GetFields(BindingFlags.Public | BindingFlags.Instance).OrderBy(field => field.MetadataToken)]);

    /// <summary>The value of that type, or null when the tree holds nothing that fits.</summary>
    public static object? Read(JsonTree tree, Type type)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (!tree.Exists)
            return null;
        if (type == typeof(JsonTree))
            return tree;
        if (type.IsEnum)
            return Enum.TryParse(type, tree.Text, ignoreCase: true, out var member) ? member : null;
        if (type.IsArray || type.IsAssignableTo(typeof(IList)))
            return tree.IsArray ? ReadList(tree, type) : null;

        return Type.GetTypeCode(type) switch
        {
            TypeCode.String => tree.IsObject || tree.IsArray ? tree.ToString() : tree.Text,
            TypeCode.Boolean => tree.AsBool,
            TypeCode.Int32 => tree.AsInt,
            TypeCode.Int64 => tree.AsLong,
            TypeCode.Single => tree.AsFloat,
            TypeCode.Double => tree.AsDouble,
            _ => tree.IsObject ? ReadRecord(tree, type) : null,
        };
    }

    public static JsonTree Write(object? value) => value switch
    {
        null => JsonTree.Missing,
        JsonTree tree => tree,
        string text => text,
        bool flag => flag,
        Enum member => member.ToString(),
        float number => number,
        int or long => Convert.ToInt64(value, CultureInfo.InvariantCulture),
        IConvertible number => number.ToDouble(CultureInfo.InvariantCulture),
        IDictionary table => WriteMembers(table.Keys.Cast<object>().Select(key => ($"{key}", table[key]))),
        IEnumerable items => JsonTree.NewArray(items.Cast<object?>().Select(Write)),
        _ => WriteMembers(FieldsOf(value.GetType()).Select(field => (field.Name, field.GetValue(value)))),
    };

    static object ReadList(JsonTree tree, Type type)
    {
        var itemType = type.GetElementType() ?? type.GetGenericArguments()[0];
        var items = new ArrayList(tree.Select(item => Read(item, itemType)).OfType<object>().ToArray()).ToArray(itemType);
        return type.IsArray ? items : Activator.CreateInstance(type, [(object)items])!;
    }

    static object ReadRecord(JsonTree tree, Type type)
    {
        var record = Activator.CreateInstance(type)!;
        foreach (var field in FieldsOf(type))
        {
            if (Read(tree[field.Name], field.FieldType) is { } value)
                field.SetValue(record, value);
        }
        return record;
    }

    static JsonTree WriteMembers(IEnumerable<(string Name, object? Value)> members)
    {
        var tree = new JsonTree();
        foreach (var (name, value) in members)
            tree[name] = Write(value);
        return tree;
    }
}
