using System.Text;
using System.Text.Json;
using Field = System.Collections.Generic.KeyValuePair<string, string>;

namespace Vesk.Protocol;

/// <summary>The forms in which the named texts of a request travel: query, form and JSON object.</summary>
public static class Fields
{
    /// <summary>Sent for a field that has no value.</summary>
    public const string NullText = "SJEZGIKL_OFNSOGABI_BAOM_IMGF";

    public static bool HasValue([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] string? text) =>
        !string.IsNullOrEmpty(text) && text != NullText;

    /// <summary>Writes <c>name=value&amp;…</c> with everything escaped, fit for a query, a form or a header.</summary>
    public static string ToQuery(IEnumerable<Field> fields) =>
        string.Join('&', fields.Select(field => $"{Uri.EscapeDataString(field.Key)}={Uri.EscapeDataString(field.Value)}"));

    /// <summary>Reads a query, in which "+" is a plus sign. Of a field sent twice the last one counts.</summary>
    public static Dictionary<string, string> ParseQuery(string query)
    {
        var fields = new Dictionary<string, string>();
        foreach (var pair in query.Split('&', StringSplitOptions.RemoveEmptyEntries))
        {
            var parts = pair.Split('=', 2);
            fields[Uri.UnescapeDataString(parts[0])] = parts.Length == 2 ? Uri.UnescapeDataString(parts[1]) : "";
        }

        return fields;
    }

    /// <summary>Reads a form, in which "+" is a blank.</summary>
    public static Dictionary<string, string> ParseForm(string form) => ParseQuery(form.Replace('+', ' '));

    public static string ToJson(IEnumerable<Field> fields)
    {
        var members = new OrderedDictionary<string, string>();
        foreach (var (name, value) in fields)
            members[name] = value;

        using var buffer = new MemoryStream();
        using (var writer = new Utf8JsonWriter(buffer))
        {
            writer.WriteStartObject();
            foreach (var (name, value) in members)
                writer.WriteString(name, value);

            writer.WriteEndObject();
        }

        return Encoding.UTF8.GetString(buffer.ToArray());
    }

    /// <exception cref="JsonException">The text is no JSON object.</exception>
    public static Dictionary<string, string> ParseJson(string json)
    {
        using var document = JsonDocument.Parse(json);
        if (document.RootElement.ValueKind != JsonValueKind.Object)
            throw new JsonException("The fields of a request must be a JSON object.");

        var fields = new Dictionary<string, string>();
        foreach (var member in document.RootElement.EnumerateObject())
            fields[member.Name] = member.Value.ToString();

        return fields;
    }
}
