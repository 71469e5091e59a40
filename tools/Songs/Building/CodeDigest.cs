using System.Text;

namespace Vesk.Songs;

/// <summary>Tells the cache which code made a result; comments don't count.</summary>
static class CodeDigest
{
    /// <summary>The digest of the code that turns notes into sound.</summary>
    public static string OfSound { get; } = Of("sound/");

    /// <summary>The digest of all that draws and sounds in a video.</summary>
    public static string OfVideos { get; } = Of("");

    static string Of(string beginning)
    {
        var program = typeof(CodeDigest).Assembly;
        var lines = program.GetManifestResourceNames().Order(StringComparer.Ordinal)
            .Where(file => file.StartsWith(beginning, StringComparison.Ordinal))
            .SelectMany(file => new StreamReader(program.GetManifestResourceStream(file)!).ReadToEnd().Split('\n'))
            .Where(line => !line.TrimStart().StartsWith("//", StringComparison.Ordinal));
        return BuildCache.Hash(Encoding.UTF8.GetBytes(string.Join('\n', lines)));
    }
}
