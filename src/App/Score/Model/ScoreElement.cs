/*
 * Turns XML text into a tree of linked elements and answers look-ups on it. Parse runs Read, a
 * loop that keeps the open element in a variable and appends children to it. The links to parent,
 * first child and next sibling let NextWithin step through the tree in text order, and Find,
 * WithText, Text, Number and Integer rest on that walk. A look-up that finds nothing gives null,
 * while malformed XML, or text that AsNumber or AsInteger cannot take, throws
 * ScoreFormatException.
 */
using System.Globalization;
using System.Xml;

namespace Vesk.App.Score;

/// <summary>An element of a score's XML, linked so that no look-up recurses, however deep a file nests.</summary>
sealed class ScoreElement(string tag, int line, ScoreElement? parent)
{
    /// <summary>
    /// Far below the int limit of about 2.1e9, so the cast in AsInteger cannot overflow.
    /// </summary>
    const double LargestNumber = 1e8;

    /// <summary>
    /// By default the reader throws on a DOCTYPE; here it is skipped.
    /// </summary>
    static readonly XmlReaderSettings Settings = new()
    {
        DtdProcessing = DtdProcessing.Ignore,
        IgnoreComments = true,
        IgnoreProcessingInstructions = true,
        IgnoreWhitespace = true,
        CheckCharacters = false,
    };

    readonly ScoreElement? parent = parent;
    ScoreElement? firstChild;
    ScoreElement? lastChild;
    ScoreElement? nextSibling;
    (string Name, string Value)[] attributes = [];

    public string Tag => tag;

    /// <summary>The element's own text without surrounding white space; null when it has none.</summary>
    public string? Value { get; private set; }

    public ChildWalker Children => new(firstChild);

    public static ScoreElement Parse(string text)
    {
        try
        {
            using var reader = XmlReader.Create(new StringReader(text), Settings);
            return Read(reader);
        }
        catch (XmlException error)
        {
            throw new ScoreFormatException("not well-formed XML: " + error.Message, error);
        }
    }

    public string? Attribute(string name)
    {
        foreach (var attribute in attributes)
            if (attribute.Name == name)
                return attribute.Value;
        return null;
    }

    public ScoreElement? Child(string name)
    {
        var child = firstChild;
        while (child != null && child.Tag != name)
            child = child.nextSibling;
        return child;
    }

    public List<ScoreElement> ChildrenNamed(string name)
    {
        var found = new List<ScoreElement>();
        foreach (var child in Children)
            if (child.Tag == name)
                found.Add(child);
        return found;
    }

    /// <summary>The first element of this name that passes the test, searched depth-first from this one.</summary>
    public ScoreElement? Find(string name, Func<ScoreElement, bool>? test = null)
    {
        for (var element = this; element != null; element = element.NextWithin(this))
            if (element.Tag == name && (test == null || test(element)))
                return element;
        return null;
    }

    /// <summary>
    /// Searches this element and everything below it, not just its children, and passes over
    /// elements of that name without text.
    /// </summary>
    public ScoreElement? WithText(string name) => Find(name, element => element.Value != null);

    public string? Text(string name) => WithText(name)?.Value;

    public double? Number(string name) => WithText(name)?.AsNumber();

    public int? Integer(string name) => WithText(name)?.AsInteger();

    public double AsNumber() => TryNumber(Value) ?? throw Error($"\"{Value}\" is no number");

    /// <summary>
    /// Takes "4.0" as 4 and throws on "4.5".
    /// </summary>
    public int AsInteger() => AsNumber() is var number && double.IsInteger(number)
        ? (int)number
        : throw Error($"\"{Value}\" is no whole number");

    public static double? TryNumber(string? text)
    {
        if (text == null)
            return null;
        // A shortcut for up to four plain digits; "-3" or "1.5" fails it and goes on to the full
        // parse.
        if (text.Length <= 4 && int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var small))
            return small;
        var parsed = double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number);
        // NaN fails the comparison too, so it gives null like a number that is too large.
        return parsed && Math.Abs(number) <= LargestNumber ? number : null;
    }

    public ScoreFormatException Error(string message) => new($"line {line}: <{tag}>: {message}");

    /// <summary>The next element in the order of the text, as long as it lies inside the root.</summary>
    public ScoreElement? NextWithin(ScoreElement root)
    {
        if (firstChild != null)
            return firstChild;
        var element = this;
        // Climbs until a sibling is found or the root is reached. If a holds b and d, and b holds
        // c, the step from c climbs to b and gives d; from d it climbs to a, the root, and ends.
        while (element != root && element.nextSibling == null)
            element = element.parent!;
        return element == root ? null : element.nextSibling;
    }

    static ScoreElement Read(XmlReader reader)
    {
        var position = (IXmlLineInfo)reader;
        // A nameless holder above the real root, so that Append and the closing step need no
        // special case for it.
        var document = new ScoreElement("", 0, null);
        var open = document;
        while (reader.Read())
        {
            switch (reader.NodeType)
            {
                case XmlNodeType.Element:
                    var element = open.Append(reader.LocalName, position.LineNumber);
                    // Must be asked before ReadAttributes moves the reader off the element. An
                    // empty element brings no EndElement, so making it the open one would misplace
                    // what follows.
                    if (!reader.IsEmptyElement)
                        open = element;
                    element.ReadAttributes(reader);
                    break;
                case XmlNodeType.EndElement:
                    open = open.parent!;
                    break;
                // Keeps the first text that is not blank; blank text leaves null, so a later piece
                // can still fill it.
                case XmlNodeType.Text or XmlNodeType.CDATA when open.Value == null:
                    open.Value = reader.Value.Trim() is { Length: > 0 } text ? text : null;
                    break;
            }
        }
        return document.firstChild!;
    }

    ScoreElement Append(string name, int atLine)
    {
        var child = new ScoreElement(name, atLine, this);
        firstChild ??= child;
        lastChild?.nextSibling = child;
        return lastChild = child;
    }

    void ReadAttributes(XmlReader reader)
    {
        if (reader.AttributeCount == 0)
            return;
        attributes = new (string, string)[reader.AttributeCount];
        for (var index = 0; reader.MoveToNextAttribute(); index++)
            attributes[index] = (reader.LocalName, reader.Value);
    }

    /// <summary>Lets foreach walk the children without allocating.</summary>
    public struct ChildWalker(ScoreElement? next)
    {
        public ScoreElement Current { get; private set; } = null!;

        /// <summary>
        /// Hands out a copy of the struct, so walking does not advance the walker it came from.
        /// </summary>
        public readonly ChildWalker GetEnumerator() => this;

        public bool MoveNext()
        {
            if (next == null)
                return false;
            Current = next;
            next = next.nextSibling;
            return true;
        }
    }
}
