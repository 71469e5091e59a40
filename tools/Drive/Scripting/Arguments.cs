/*
 * Splits one script line into words and hands them out from the front. Reading a word removes it,
 * so a step must ask for its arguments in the order they are written, and what remains shows the
 * caller that there were too many. Options are taken out by name, wherever they stand.
 */
using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;

namespace Vesk.Drive;

/// <summary>The words of one step. A text stands in double quotes; a name with blanks stands in single quotes.</summary>
sealed partial class Arguments(string line)
{
    /// <summary>
    /// A word that begins with # ends the line as a comment; within a word or in quotes, as in
    /// "#1", it is kept.
    /// </summary>
    readonly List<string> words = [.. Words().Matches(line).Select(word => word.Value).TakeWhile(word => word[0] != '#')];

    public bool IsEmpty => words.Count == 0;

    public bool IsPointNext => words is [var first, ..] && PointText().IsMatch(first);

    /// <summary>The next word; a text keeps its quotes, which tell it from a name.</summary>
    public string Target()
    {
        var word = words.FirstOrDefault() ?? throw new FormatException("An argument is missing.");
        words.RemoveAt(0);
        return word.Trim('\'').Replace("\\n", "\n");
    }

    public string Word()
    {
        var word = Target();
        return word is ['"', .. var text, '"'] ? text : word;
    }

    public string? OptionalWord() => IsEmpty ? null : Word();

    /// <summary>
    /// The count is read once, before Word starts to shorten the list.
    /// </summary>
    public string[] Rest() => [.. Enumerable.Range(0, words.Count).Select(_ => Word())];

    /// <summary>
    /// The fallback serves only when no word is left; a word that is no number throws
    /// FormatException.
    /// </summary>
    public double Number(double? fallback = null) =>
        IsEmpty && fallback is { } given ? given : double.Parse(Word(), CultureInfo.InvariantCulture);

    public Vector2 Point() => Word().Split(',') is [var x, var y]
        ? new Vector2(float.Parse(x, CultureInfo.InvariantCulture), float.Parse(y, CultureInfo.InvariantCulture))
        : throw new FormatException("A point is written X,Y.");

    public T Choice<T>() where T : struct, Enum
    {
        var word = Word();
        return Enum.TryParse<T>(word, ignoreCase: true, out var value)
            ? value
            : throw new FormatException(
                $"'{word}' is unknown; did you mean '{Pack.Spelling.Nearest(word, Enum.GetNames<T>())}'?");
    }

    public bool Flag(string name) => words.Remove(name);

    public string? Option(string name)
    {
        // Name and value are both removed, so they don't count as left over. A name at the very
        // end has no value and stays, which RunLine then reports.
        var index = words.IndexOf(name);
        if (index < 0 || index + 1 == words.Count)
            return null;
        var value = words[index + 1].Trim('"', '\'');
        words.RemoveRange(index, 2);
        return value;
    }

    [GeneratedRegex("\"[^\"]*\"|'[^']*'|\\S+")]
    private static partial Regex Words();

    [GeneratedRegex(@"^-?[\d.]+,-?[\d.]+$")]
    private static partial Regex PointText();
}
