using System.Collections;
using System.Globalization;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vesk.App.Api;

/// <summary>A JSON value that can always be read: what is missing or of another kind is empty, zero or false.</summary>
public sealed class JsonTree : IEnumerable<JsonTree>
{
    /// <summary>What stands for an absent member, a JSON null and an unreadable text.</summary>
    public static readonly JsonTree Missing = new(null);

    static readonly JsonSerializerOptions Compact = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
    static readonly JsonDocumentOptions Lenient =
        new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    readonly JsonNode? node;

    /// <summary>Makes an empty object.</summary>
    public JsonTree() => node = new JsonObject();

    JsonTree(JsonNode? node) => this.node = node;

    /// <summary>A tree is itself a sequence; without this form it would be taken for the list of items.</summary>
    public static JsonTree NewArray(JsonTree onlyItem) => NewArray(Enumerable.Repeat(onlyItem, 1));

    public static JsonTree NewArray(params IEnumerable<JsonTree> items) => new(new JsonArray([.. items.Select(Detached)]));

    public static JsonTree Parse(string? text)
    {
        try
        {
            using var document = JsonDocument.Parse((text ?? "").TrimStart('\uFEFF'), Lenient);
            return Wrap(Copy(document.RootElement));
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException)
        {
            return Missing;
        }
    }

    /// <summary>The tree of a record's public fields, or of a list, table or plain value.</summary>
    public static JsonTree From(object? value) => JsonMapper.Write(value);

    public bool Exists => node is not null;
    public bool IsObject => node is JsonObject;
    public bool IsArray => node is JsonArray;
    public bool IsText => Kind == JsonValueKind.String;
    public bool IsNumber => Kind == JsonValueKind.Number;
    public bool IsBool => Kind is JsonValueKind.True or JsonValueKind.False;

    JsonValueKind Kind => node?.GetValueKind() ?? JsonValueKind.Null;

    /// <summary>A text without its quotes, a number or flag as it is written; empty for anything else.</summary>
    public string Text => node is not JsonValue ? "" : IsText ? node.GetValue<string>() : node.ToJsonString();

    public double AsDouble =>
        double.TryParse(Text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) && double.IsFinite(value)
            ? value
            : 0;

    public float AsFloat => (float)AsDouble;
    public long AsLong => long.TryParse(Text, CultureInfo.InvariantCulture, out var value) ? value : (long)AsDouble;
    public int AsInt => (int)AsDouble;
    public bool AsBool => bool.TryParse(Text, out var value) && value;

    public int Count => node switch
    {
        JsonObject members => members.Count,
        JsonArray items => items.Count,
        _ => 0,
    };

    public IEnumerable<(string Key, JsonTree Value)> Members =>
        node is JsonObject members ? members.Select(member => (member.Key, Wrap(member.Value))) : [];

    public JsonTree this[string key]
    {
        get => node is JsonObject members ? Wrap(members[key]) : Missing;
        set => Require<JsonObject>()[key] = Detached(value);
    }

    public JsonTree this[int index]
    {
        get => node is JsonArray items && index >= 0 && index < items.Count ? Wrap(items[index]) : Missing;
        set => Require<JsonArray>()[index] = Detached(value);
    }

    public bool Has(string key) => this[key].Exists;

    public void Add(JsonTree item) => Require<JsonArray>().Add(Detached(item));

    public bool Remove(string key) => node is JsonObject members && members.Remove(key);

    /// <summary>A new record filled from this tree; fields that the tree lacks keep their initial values.</summary>
    public T To<T>() where T : new() => (T?)JsonMapper.Read(this, typeof(T)) ?? new T();

    /// <summary>The items of an array; nothing for any other value.</summary>
    public IEnumerator<JsonTree> GetEnumerator() => (node is JsonArray items ? items.Select(Wrap) : []).GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Compact JSON text; empty for a missing value.</summary>
    public override string ToString() => node?.ToJsonString(Compact) ?? "";

    public static implicit operator JsonTree(string? value) => Wrap(JsonValue.Create(value));
    public static implicit operator JsonTree(bool value) => new(JsonValue.Create(value));
    public static implicit operator JsonTree(long value) => new(JsonValue.Create(value));
    public static implicit operator JsonTree(float value) => float.IsFinite(value) ? new(JsonValue.Create(value)) : Missing;
    public static implicit operator JsonTree(double value) => double.IsFinite(value) ? new(JsonValue.Create(value)) : Missing;

    static JsonTree Wrap(JsonNode? node) => node is null ? Missing : new JsonTree(node);

    // A node can have only one parent, so a part of another tree is inserted as a copy.
    static JsonNode? Detached(JsonTree? tree) => tree?.node is { Parent: not null } owned ? owned.DeepClone() : tree?.node;

    T Require<T>() where T : JsonNode =>
        node as T ?? throw new InvalidOperationException($"This JSON value is no {typeof(T).Name}.");

    // Copied by hand because the library's own tree throws on a repeated key; here the last one counts.
    static JsonNode? Copy(JsonElement element)
    {
        switch (element.ValueKind)
        {
            case JsonValueKind.Object:
                var members = new JsonObject();
                foreach (var member in element.EnumerateObject())
                    members[member.Name] = Copy(member.Value);
                return members;
            case JsonValueKind.Array:
                return new JsonArray([.. element.EnumerateArray().Select(Copy)]);
            case JsonValueKind.String:
                return JsonValue.Create(element.GetString());
            default:
                return JsonValue.Create(element.Clone());
        }
    }
}
