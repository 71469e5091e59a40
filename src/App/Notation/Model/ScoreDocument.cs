using System.Buffers;
using System.Text.RegularExpressions;
using System.Xml;

namespace Vesk.App.Notation;

/// <summary>
/// A score's XML as one borrowed table in the order of the text. A song has tens of thousands of elements: as rows they
/// leave little garbage, and no look-up recurses, however deep a file nests.
/// </summary>
sealed partial class ScoreDocument : IDisposable
{
    const int CharactersPerRow = 16;
    const int MostRows = 1 << 23;
    const int LongestWord = 32;

    static readonly XmlReaderSettings Settings = new()
    {
        DtdProcessing = DtdProcessing.Ignore,
        IgnoreComments = true,
        IgnoreWhitespace = true,
        CheckCharacters = false,
    };

    readonly NameTable words = new();
    readonly char[] word = new char[LongestWord];
    Row[] rows;
    int count;

    /// <summary>An element or one of its attributes. All that lies inside it follows it, up to the row <c>End</c>.</summary>
    public record struct Row(string? Tag, string? AttributeName, string? Text, int Line, int End);

    /// <exception cref="ScoreFormatException">The text is no XML.</exception>
    public ScoreDocument(string text)
    {
        rows = ArrayPool<Row>.Shared.Rent(text.Length / CharactersPerRow + 1);
        try
        {
            Read(Open(PlainAmpersand().Replace(text, "&amp;")));
        }
        catch (XmlException error)
        {
            throw new ScoreFormatException("not well-formed XML: " + error.Message, error);
        }
    }

    public ScoreElement Root => new(rows, 0);

    public void Dispose()
    {
        Array.Clear(rows, 0, count);
        ArrayPool<Row>.Shared.Return(rows);
    }

    XmlReader Open(string text)
    {
        var source = new StringReader(text);
        for (var skipped = BodyStart(text); skipped > 0; skipped--)
            source.Read();
        return XmlReader.Create(source, Settings, new XmlParserContext(words, new AnyPrefix(words), null, XmlSpace.None));
    }

    /// <summary>The declaration says nothing about a text that is decoded already, and is often misplaced or wrong.</summary>
    static int BodyStart(string text)
    {
        var body = text.AsSpan().TrimStart("\uFEFF \t\r\n");
        var end = body.StartsWith("<?xml") ? body.IndexOf("?>") : -1;
        if (end > 0)
            body = body[(end + 2)..];
        return text.Length - body.Length;
    }

    void Read(XmlReader reader, bool withRoot = true)
    {
        var open = new Stack<int>();
        while (reader.Read())
        {
            switch (reader.NodeType)
            {
                case XmlNodeType.Element when withRoot || reader.Depth > 0:
                    var isEmpty = reader.IsEmptyElement;
                    open.Push(count);
                    Add(reader.LocalName, null, null, ((IXmlLineInfo)reader).LineNumber);
                    while (reader.MoveToNextAttribute())
                        Add(null, reader.LocalName, TextOf(reader), 0);
                    if (isEmpty)
                        rows[open.Pop()].End = count;
                    break;
                case XmlNodeType.EndElement when open.Count > 0:
                    rows[open.Pop()].End = count;

                    // Some programs leave padding behind the end.
                    if (reader.Depth == 0)
                        return;
                    break;
                case XmlNodeType.Text or XmlNodeType.CDATA when open.Count > 0:
                    rows[open.Peek()].Text ??= TextOf(reader);
                    break;
                case XmlNodeType.ProcessingInstruction when open.Count > 0 && reader.Name is "GP" or "GP7":
                    ReadHidden(reader.Value);
                    break;
            }
        }
    }

    /// <summary>Marks that MusicXML lacks come inside an instruction, and count as if they stood in its place.</summary>
    void ReadHidden(string marks)
    {
        var before = count;
        try
        {
            Read(Open(marks), withRoot: false);
        }
        catch (XmlException)
        {
            count = before;
        }
    }

    /// <summary>Trimmed, and null when nothing is left. Nearly all texts are a few short words, made only once.</summary>
    string? TextOf(XmlReader reader)
    {
        var length = reader.ReadValueChunk(word, 0, word.Length);
        var text = length < word.Length - 1 ? words.Add(word, 0, length) : new string(word, 0, length) + reader.Value;
        return text.Trim() is { Length: > 0 } trimmed ? trimmed : null;
    }

    void Add(string? tag, string? attributeName, string? text, int line)
    {
        if (count == MostRows)
            throw new ScoreFormatException("the file has too many elements for a score");
        if (count == rows.Length)
            Array.Resize(ref rows, 2 * count);
        rows[count] = new Row(tag, attributeName, text, line, End: count + 1);
        count++;
    }

    /// <summary>One that begins none of XML's own references. It counts as text, so no other entity is ever expanded.</summary>
    [GeneratedRegex("&(?!(amp|lt|gt|quot|apos|#[0-9]+|#x[0-9a-fA-F]+);)")]
    private static partial Regex PlainAmpersand();

    /// <summary>Scores use prefixes that only their DTD declares, which is never fetched.</summary>
    sealed class AnyPrefix(XmlNameTable names) : XmlNamespaceManager(names)
    {
        public override string LookupNamespace(string prefix) => base.LookupNamespace(prefix) ?? prefix;
    }
}
