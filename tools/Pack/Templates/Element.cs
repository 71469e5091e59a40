/*
 * Reads a template's XML into a tree of elements that can be changed, with the file and line kept
 * on every element and setting for error messages. Load opens the file and Read builds the tree
 * recursively. Lookups, Set and Remove go through IndexOf, so setting names match regardless of
 * case. Setting also turns its text into numbers, throwing a ContentException at its own place
 * when the text doesn't fit.
 */
using System.Globalization;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Xml;

namespace Vesk.Pack;

/// <summary>An attribute of a template, with the line on which it was written.</summary>
sealed record Setting(string Name, string Value, Place Place)
{
    /// <summary>A flag is on when it is there at all, unless it says otherwise.</summary>
    public bool IsOn => Value is not ("false" or "0");

    public float Number() => Numbers("a number", 1)[0];

    public Vector2 Vector()
    {
        // A single number serves for both axes: "5" gives (5, 5), because numbers[^1] is then the
        // first.
        var numbers = Numbers("x,y", 1, 2);
        return new Vector2(numbers[0], numbers[^1]);
    }

    public float[] Numbers(string expected, params int[] counts)
    {
        var parts = Value.Split(',');
        var numbers = new float[parts.Length];
        for (var i = 0; i < parts.Length; i++)
        {
            // Split returns at least one part, so the count is checked even for an empty value.
            if (!counts.Contains(parts.Length) || !float.TryParse(parts[i], CultureInfo.InvariantCulture, out numbers[i]))
                throw new ContentException(Place, $"{Name}=\"{Value}\" should be {expected}");
        }
        return numbers;
    }
}

/// <summary>An element of a template while it is being compiled.</summary>
sealed class Element(string name, Place place)
{
    public string Name => name;

    public Place Place => place;

    public List<Setting> Settings { get; } = [];

    public List<Element> Children { get; } = [];

    /// <summary>
    /// The case of the first letter alone tells a component from words such as node, use or set.
    /// </summary>
    public bool IsComponent => char.IsUpper(name[0]);

    public Setting? this[string setting] => IndexOf(setting) is >= 0 and var index ? Settings[index] : null;

    public void Set(Setting setting)
    {
        // Removing first makes the new value replace the old one; it also moves the setting to the
        // end.
        Remove(setting.Name);
        Settings.Add(setting);
    }

    public void Remove(params ReadOnlySpan<string> names)
    {
        foreach (var setting in names)
        {
            var index = IndexOf(setting);
            if (index >= 0)
                Settings.RemoveAt(index);
        }
    }

    /// <summary>Takes over the other's settings, which win, and its children.</summary>
    public void Absorb(Element other)
    {
        other.Settings.ForEach(Set);
        // The child elements are shared with the other, not copied.
        Children.AddRange(other.Children);
    }

    public static Element Load(string file)
    {
        try
        {
            using var reader = XmlReader.Create(new StringReader(File.ReadAllText(file)));
            reader.MoveToContent();
            return Read(reader, file);
        }
        catch (XmlException error)
        {
            // Malformed XML becomes a content error with its line; a failure to read the file
            // passes through unchanged.
            throw new ContentException(new Place(file, error.LineNumber), error.Message);
        }
    }

    // The content build's innermost loop.
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    int IndexOf(string setting)
    {
        for (var i = 0; i < Settings.Count; i++)
        {
            if (Settings[i].Name.Equals(setting, StringComparison.OrdinalIgnoreCase))
                return i;
        }
        return -1;
    }

    static Element Read(XmlReader reader, string file)
    {
        var element = new Element(reader.Name, Here());
        // This must be read before the attributes: once the reader stands on an attribute it no
        // longer reports the element as empty, and the loop below would swallow the nodes that
        // follow.
        var isEmpty = reader.IsEmptyElement;
        while (reader.MoveToNextAttribute())
            element.Settings.Add(new Setting(reader.Name, reader.Value, Here()));
        // A nested Read stops on the child's end tag, or on the child itself if it is empty, so
        // the next reader.Read() moves on to its sibling. Comments and white space are passed
        // over.
        while (!isEmpty && reader.Read() && reader.NodeType != XmlNodeType.EndElement)
        {
            if (reader.NodeType == XmlNodeType.Element)
                element.Children.Add(Read(reader, file));
            else if (reader.NodeType is XmlNodeType.Text or XmlNodeType.CDATA)
                throw new ContentException(Here(), $"stray text '{reader.Value.Trim()}': values stand in attributes");
        }
        return element;

        Place Here() => new(file, ((IXmlLineInfo)reader).LineNumber);
    }
}
