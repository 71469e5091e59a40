using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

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

    public static byte[] Bytes(object value) => Encoding.UTF8.GetBytes(Text(value));

    public static void Write(string path, object value) => Output.Write(path, Bytes(value));
}
