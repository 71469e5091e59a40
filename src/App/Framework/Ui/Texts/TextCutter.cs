using System.Globalization;

namespace Vesk.App.Framework;

/// <summary>Shortens texts by whole characters, never inside a mark.</summary>
static class TextCutter
{
    public const string Dots = "...";

    /// <summary>The longest beginning of a string that is no wider than that in the label; at worst the empty one.</summary>
    public static string ToWidth(Text label, string value, float width)
    {
        while (value.Length > 0 && label.Measure(value) > width)
            value = ToLength(label, value, value.Length - 1);
        return value;
    }

    /// <summary>The longest beginning of a string with at most so many code units.</summary>
    public static string ToLength(Text label, string value, int length)
    {
        var end = 0;
        while (end < value.Length)
        {
            var next = EndOfPiece(value, end, label.RichText);
            if (next > length)
                break;
            end = next;
        }
        return value[..end];
    }

    static int EndOfPiece(string value, int start, bool hasMarks)
    {
        var close = hasMarks && value[start] == '<' ? value.IndexOf('>', start) : -1;
        return close > 0 ? close + 1 : start + StringInfo.GetNextTextElementLength(value.AsSpan(start));
    }
}
