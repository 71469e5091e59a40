/*
 * Reads content files as JSON trees, combines several into one object, and writes JSON as bytes.
 * Syntax errors become a ContentException with file and line, so that Problems can collect them.
 * Write does the output for both WriteList, which streams items, and Merge, which first builds one
 * tree from the files.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vesk.Pack;

/// <summary>Reads, merges and writes the JSON files of the content.</summary>
static class JsonFiles
{
    static readonly JsonWriterOptions Compact = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    public static JsonNode Read(string file)
    {
        try
        {
            return JsonNode.Parse(File.ReadAllText(file)) ?? throw new ContentException(new Place(file), "the file holds null");
        }
        catch (JsonException error)
        {
            // The parser counts lines from 0, a Place from 1.
            throw new ContentException(new Place(file, (int)(error.LineNumber ?? 0) + 1), error.Message);
        }
    }

    public static byte[] Write(Action<Utf8JsonWriter> write)
    {
        using var stream = new MemoryStream();
        // Disposing the writer flushes it; without that the stream would lack what is still
        // buffered.
        using (var writer = new Utf8JsonWriter(stream, Compact))
            write(writer);
        return stream.ToArray();
    }

    /// <summary>An object whose one member is an array with an object for each item.</summary>
    public static byte[] WriteList<T>(string name, IEnumerable<T> items, Action<Utf8JsonWriter, T> fill) => Write(writer =>
    {
        writer.WriteStartObject();
        writer.WriteStartArray(name);
        foreach (var item in items)
        {
            writer.WriteStartObject();
            fill(writer, item);
            writer.WriteEndObject();
        }
        writer.WriteEndArray();
        writer.WriteEndObject();
    });

    /// <summary>One object of the files' objects: inner objects are merged too, and arrays are joined.</summary>
    public static byte[] Merge(IEnumerable<string> files)
    {
        var merged = new JsonObject();
        // The order decides how joined arrays come out, so it is fixed by path: {"a":[1]} and then
        // {"a":[2]} give {"a":[1,2]}.
        foreach (var file in files.Order(StringComparer.Ordinal))
            Merge(merged, Read(file) as JsonObject ?? throw new ContentException(new Place(file), "an object is expected"), file);
        return Write(writer => merged.WriteTo(writer));
    }

    static void Merge(JsonObject into, JsonObject from, string file)
    {
        foreach (var (key, value) in from)
        {
            switch (into[key], value)
            {
                // Matches a key that is absent and also one that an earlier file set to null.
                case (null, _):
                    // A node can have only one parent, so it is cloned before it goes into another
                    // tree.
                    into[key] = value?.DeepClone();
                    break;
                case (JsonObject known, JsonObject more):
                    Merge(known, more, file);
                    break;
                case (JsonArray known, JsonArray more):
                    foreach (var item in more)
                        known.Add(item?.DeepClone());
                    break;
                // Two plain values, or two of different kinds, can't be merged, even if they are
                // equal.
                default:
                    throw new ContentException(new Place(file), $"another file has already set '{key}'");
            }
        }
    }
}
