using System.Text;

namespace Vesk.Protocol;

/// <summary>
/// Scrambles scores, tracks and lyrics for their way to the app and for its cache. Applied twice, it undoes itself.
/// </summary>
public static class LessonFileCodec
{
    public static void Apply(string fileKey, Span<byte> data)
    {
        var key = Encoding.UTF8.GetBytes(fileKey + data.Length);
        for (var start = 0; start < data.Length; start += key.Length)
        {
            var block = data.Slice(start, Math.Min(key.Length, data.Length - start));
            for (var i = 0; i < block.Length; i++)
                block[i] ^= key[i];
        }
    }
}
