/*
 * Gives a tree view of the flat row table: an element is just the table and a row index, and its
 * subtree ends where the row's End points. Child and Children look one level down by jumping from
 * End to End, while Find and the Text, Number and Integer look-ups built on it scan the whole
 * subtree. A missing element gives null there, but text that is no number throws an error with its
 * line. The rows are pooled, so take strings and numbers out before the document is disposed.
 */
using System.Globalization;

namespace Vesk.App.Notation;

/// <summary>An element of a <see cref="ScoreDocument"/>, valid as long as that is.</summary>
readonly struct ScoreElement(ScoreDocument.Row[] rows, int index)
{
    const double LargestNumber = 1e8;

    public string Tag => rows[index].Tag!;

    /// <summary>The element's own text without surrounding white space; null when it has none.</summary>
    public string? OwnText => rows[index].Text;

    public Walker Children => new(rows, index);

    public string? Attribute(string name)
    {
        // Attribute rows directly follow their element and have no Tag, so the first row with a
        // Tag ends them.
        for (var row = index + 1; row < rows[index].End && rows[row].Tag == null; row++)
        {
            if (rows[row].AttributeName == name)
                return rows[row].Text;
        }
        return null;
    }

    public ScoreElement? Child(string name)
    {
        // Jumping to End passes over a child's whole subtree, so a deeper element of the same name
        // is not found.
        for (var row = index + 1; row < rows[index].End; row = rows[row].End)
        {
            if (rows[row].Tag == name)
                return new(rows, row);
        }
        return null;
    }

    public bool Has(string name) => Child(name) != null;

    public List<ScoreElement> ChildrenNamed(string name)
    {
        var found = new List<ScoreElement>();
        foreach (var child in Children)
        {
            if (child.Tag == name)
                found.Add(child);
        }
        return found;
    }

    /// <summary>The first element of this name, searched depth-first from this one.</summary>
    public ScoreElement? Find(string name, bool withText = false)
    {
        // Starts at the element's own row, so it can return itself; withText passes over empty
        // elements to a later one with text.
        for (int row = index, end = rows[index].End; row < end; row++)
        {
            if (rows[row].Tag == name && (!withText || rows[row].Text != null))
                return new(rows, row);
        }
        return null;
    }

    public ScoreElement? WithText(string name) => Find(name, withText: true);

    public string? Text(string name) => WithText(name)?.OwnText;

    public double? Number(string name) => WithText(name)?.AsNumber();

    public int? Integer(string name) => WithText(name)?.AsInteger();

    public double AsNumber() => TryNumber(OwnText) ?? throw Error($"\"{OwnText}\" is no number");

    public int AsInteger()
    {
        var number = AsNumber();
        // "4.0" counts as 4, and the cast cannot overflow because TryNumber refuses anything
        // beyond LargestNumber.
        return double.IsInteger(number) ? (int)number : throw Error($"\"{OwnText}\" is no whole number");
    }

    public static double? TryNumber(string? text)
    {
        if (text == null)
            return null;
        // A short cut for up to four plain digits; signs, fractions and exponents take the slower
        // parse below.
        if (text.Length <= 4 && int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var small))
            return small;
        var parsed = double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number);
        // NaN fails this comparison as well, so it gives null just like a number out of range.
        return parsed && Math.Abs(number) <= LargestNumber ? number : null;
    }

    public ScoreFormatException Error(string message) => new($"line {rows[index].Line}: <{Tag}>: {message}");

    /// <summary>Lets foreach walk the children without allocating.</summary>
    public struct Walker(ScoreDocument.Row[] rows, int parent)
    {
        readonly int end = rows[parent].End;
        int current;
        int next = parent + 1;

        public readonly ScoreElement Current => new(rows, current);

        public readonly Walker GetEnumerator() => this;

        public bool MoveNext()
        {
            while (next < end)
            {
                // Moves on before the Tag is tested, so attribute rows are stepped over and not
                // returned.
                current = next;
                next = rows[current].End;
                if (rows[current].Tag != null)
                    return true;
            }
            return false;
        }
    }
}
