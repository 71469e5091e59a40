/*
 * Decides by the first four bytes whether a file is a zip archive or plain XML. An archive is
 * unpacked to the bytes of one score, which then take the same path as a plain file: the encoding
 * is worked out from the first bytes or the XML declaration, and the text is read with it.
 * Oversized or damaged input ends in a ScoreFormatException.
 */
using System.IO.Compression;
using System.Text;
using System.Text.RegularExpressions;

namespace Vesk.App.Notation;

/// <summary>Turns the bytes of a score file into text.</summary>
static partial class ScoreFile
{
    const long LargestScore = 100 << 20;
    const int DeclarationLength = 200;

    public static string Decode(byte[] file) => DecodeText(file.AsSpan().StartsWith("PK\x03\x04"u8) ? Unpack(file) : file);

    static string DecodeText(byte[] bytes)
    {
        if (bytes.Length > LargestScore)
            throw new ScoreFormatException("the file is too large for a score");
        // A byte order mark overrides the encoding passed in.
        using var reader = new StreamReader(new MemoryStream(bytes), EncodingOf(bytes), detectEncodingFromByteOrderMarks: true);
        return reader.ReadToEnd();
    }

    static Encoding EncodingOf(byte[] bytes)
    {
        // "<" beside a zero byte shows UTF-16 without a byte order mark, and the side of the zero
        // gives the byte order.
        if (bytes is [(byte)'<', 0, ..])
            return Encoding.Unicode;
        if (bytes is [0, (byte)'<', ..])
            return Encoding.BigEndianUnicode;

        // Latin-1 maps each byte to one character, so the declaration can be searched before the
        // encoding is known.
        var head = Encoding.Latin1.GetString(bytes, 0, Math.Min(bytes.Length, DeclarationLength));
        var name = DeclaredEncoding().Match(head).Groups[1].Value.ToLowerInvariant();

        // A declaration of UTF-16 that could be read byte by byte is wrong, so it too falls back to UTF-8.
        return name is "iso-8859-1" or "latin1"
            ? Encoding.Latin1
            : CodePagesEncodingProvider.Instance.GetEncoding(name) ?? Encoding.UTF8;
    }

    static byte[] Unpack(byte[] file)
    {
        try
        {
            using var archive = new ZipArchive(new MemoryStream(file));
            var listed = archive.GetEntry("META-INF/container.xml") is { } container ? ListedScore(container) : null;
            // If the container is missing or its path names no entry, the first XML entry outside
            // META-INF is taken.
            var score = archive.GetEntry(listed ?? "") ?? archive.Entries.FirstOrDefault(IsScore);
            return Read(score ?? throw new ScoreFormatException("the archive holds no score"));
        }
        catch (Exception error) when (error is InvalidDataException or IOException or NotSupportedException)
        {
            throw new ScoreFormatException("the archive is damaged: " + error.Message, error);
        }
    }

    static string? ListedScore(ZipArchiveEntry container)
    {
        using var list = new ScoreDocument(DecodeText(Read(container)));
        return list.Root.Find("rootfile")?.Attribute("full-path");
    }

    /// <summary>
    /// The test leaves out the dot so that ".musicxml" passes as well as ".xml".
    /// </summary>
    static bool IsScore(ZipArchiveEntry entry) =>
        entry.Name.EndsWith("xml", StringComparison.OrdinalIgnoreCase) && !entry.FullName.StartsWith("META-INF");

    static byte[] Read(ZipArchiveEntry entry)
    {
        // Checked before the array is allocated at the size the archive states; a stream that ends
        // sooner makes ReadExactly throw an IOException, which Unpack reports as damage.
        if (entry.Length is < 0 or > LargestScore)
            throw new ScoreFormatException($"{entry.Name} is too large for a score");
        var bytes = new byte[entry.Length];
        using var stream = entry.Open();
        stream.ReadExactly(bytes);
        return bytes;
    }

    [GeneratedRegex("""<\?xml[^>]*encoding\s*=\s*["']([\w-]+)""")]
    private static partial Regex DeclaredEncoding();
}
