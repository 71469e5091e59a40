using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using Vesk.App.Framework;
using Vesk.App.Start;

namespace Vesk.Songs;

/// <summary>Writes the JSON files of the build.</summary>
public static class Json
{
    static readonly JsonSerializerOptions Options = new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
    };

    public static string Text(object value) => JsonSerializer.Serialize(value, Options);

    /// <summary>Leaves an unchanged file alone, and never shows a reader half of a new one.</summary>
    public static void Write(string path, object value)
    {
        var text = Text(value);
        if (!File.Exists(path) || File.ReadAllText(path) != text)
            AtomicFile.Write(path, text);
    }
}
