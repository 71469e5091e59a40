using System.Globalization;

namespace Vesk.Scene;

/// <summary>How a character looks; size and colour are null where the text's own hold.</summary>
readonly record struct CharacterStyle(bool Bold, float? Size, Color? Color);

/// <summary>Reads the marks for bold, size and colour while a text is walked; all else in angle brackets is plain text.</summary>
sealed class Markup(bool bold)
{
    const int LongestMark = 24;
    const float LargestSize = 1000;

    readonly Stack<float> sizes = [];
    readonly Stack<Color> colors = [];
    int boldDepth;

    public CharacterStyle Style =>
        new(bold || boldDepth > 0, sizes.Count > 0 ? sizes.Peek() : null, colors.Count > 0 ? colors.Peek() : null);

    /// <summary>Applies the mark at the start of the text and gives its length, or 0 when there is none.</summary>
    public int Read(ReadOnlySpan<char> text)
    {
        if (text[0] != '<')
            return 0;
        var end = text[..Math.Min(text.Length, LongestMark)].IndexOf('>');
        return end > 0 && Apply(text[1..end]) ? end + 1 : 0;
    }

    bool Apply(ReadOnlySpan<char> mark)
    {
        switch (mark)
        {
            case "b":
                boldDepth++;
                return true;
            case "/b":
                boldDepth = Math.Max(0, boldDepth - 1);
                return true;
            case "/size":
                sizes.TryPop(out _);
                return true;
            case "/color":
                colors.TryPop(out _);
                return true;
        }

        var value = mark[(mark.IndexOf('=') + 1)..].Trim('"');
        if (mark.StartsWith("size=") && float.TryParse(value, CultureInfo.InvariantCulture, out var size) && size > 0)
            sizes.Push(Math.Min(size, LargestSize));
        else if (mark.StartsWith("color=") && TryReadColor(value, out var color))
            colors.Push(color);
        else
            return false;
        return true;
    }

    static bool TryReadColor(ReadOnlySpan<char> text, out Color color) => Color.TryParse(text switch
    {
        "white" => "#FFFFFF",
        "black" => "#000000",
        "red" => "#FF0000",
        "green" => "#008000",
        "blue" => "#0000FF",
        "yellow" => "#FFFF00",
        _ => text,
    }, out color);
}
