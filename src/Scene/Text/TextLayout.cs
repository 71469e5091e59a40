using System.Numerics;
using System.Runtime.InteropServices;

namespace Vesk.Scene;

/// <summary>The letters from Start up to End; Size is that of the largest, Top counts down from the first line's top.</summary>
readonly record struct TextLine(int Start, int End, float Width, float Size, float Top)
{
    // Latin capitals and Chinese characters both stand in the middle of a line with these proportions.
    const float HeightInEms = 1.25f;
    const float BaselineInEms = 0.985f;

    public float Height => Size * HeightInEms;

    public float Bottom => Top + Height;

    public float Baseline => Top + Size * BaselineInEms;

    public float NextTop(float lineHeight) => Top + Size * lineHeight;
}

/// <summary>A shaped text broken into lines at one font size; measuring and drawing both read it.</summary>
sealed class TextLayout
{
    // A box that was sized to the preferred width must hold the text in spite of rounding.
    const float Tolerance = 0.01f;

    readonly float fontSize;
    readonly float scale;

    /// <param name="scale">What best fit multiplies all sizes by, those of size marks too.</param>
    public TextLayout(ShapedText text, float fontSize, float scale, float lineHeight, float width)
    {
        Text = text;
        this.fontSize = fontSize;
        this.scale = scale;

        var letters = Letters;
        for (var start = 0; ;)
        {
            var end = EndOfLine(start, width);
            Lines.Add(Line(start, end, Lines.Count == 0 ? 0 : Lines[^1].NextTop(lineHeight)));
            if (end == letters.Length)
                break;
            start = letters[end].IsLineBreak ? end + 1 : end;
        }
    }

    public ShapedText Text { get; }

    public List<TextLine> Lines { get; } = [];

    /// <summary>How many lines end inside a word, since it is wider than the room.</summary>
    public int SplitWords { get; private set; }

    public ReadOnlySpan<Letter> Letters => CollectionsMarshal.AsSpan(Text.Letters);

    public float FontSize => fontSize * scale;

    public float Width => Lines.Max(line => line.Width);

    public float Height => Lines[^1].Bottom;

    /// <summary>What follows the last line when the text was cut; its width is part of that line's.</summary>
    public ShapedText? Ellipsis { get; private set; }

    public float SizeOf(in Letter letter) => (letter.Style.Size ?? fontSize) * scale;

    public float AdvanceOf(in Letter letter) => letter.Advance * SizeOf(letter);

    public bool Fits(Vector2 box) => Width <= box.X + Tolerance && Height <= box.Y + Tolerance;

    /// <summary>How many code units of the string lie before the first letter that the box has no room for.</summary>
    public int CountFitting(Vector2 box)
    {
        var end = Lines[LinesFitting(box.Y) - 1].End;
        foreach (var line in Lines)
        {
            if (line.Width > box.X + Tolerance)
                end = Math.Min(end, EndWithin(line, box.X));
        }
        return IndexOf(end);
    }

    /// <summary>Where a letter starts in the string; one past the last letter is the string's end.</summary>
    public int IndexOf(int letter) => letter < Letters.Length ? Letters[letter].Index : Text.Length;

    /// <summary>Takes the rest of a word down where only its last character had gone over to the last line of a paragraph.</summary>
    public void JoinLastWords(float width)
    {
        for (var i = 1; i < Lines.Count; i++)
        {
            var upper = Lines[i - 1];
            var last = Lines[i];
            if (upper.End != last.Start || (last.End < Letters.Length && !Letters[last.End].IsLineBreak))
                continue;
            var start = last.Start;
            while (start > upper.Start && !IsWordAt(start, last.End))
                start--;
            var longer = Line(start, last.End, last.Top);
            if (start > upper.Start && longer.Width <= width + Tolerance)
            {
                Lines[i - 1] = Line(upper.Start, start, upper.Top);
                Lines[i] = longer;
            }
        }
    }

    /// <summary>Drops what the box has no room for; the first line always stays.</summary>
    public void Cut(Vector2 box, ShapedText? ellipsis)
    {
        var kept = LinesFitting(box.Y);
        var lostText = kept < Lines.Count && Lines[kept].Start < Letters.Length;
        Lines.RemoveRange(kept, Lines.Count - kept);
        lostText |= Lines[^1].Width > box.X + Tolerance;
        for (var i = 0; i < Lines.Count; i++)
            Shorten(i, box.X);
        if (!lostText || ellipsis is null)
            return;

        Ellipsis = ellipsis;
        var room = ellipsis.Letters.Sum(letter => AdvanceOf(letter));
        Shorten(kept - 1, box.X - room);
        Lines[^1] = Lines[^1] with { Width = Lines[^1].Width + room };
    }

    bool IsWordAt(int start, int end) =>
        LineBreaks.Allowed(Letters[start - 1], Letters[start]) && LineBreaks.HoldsWord(Letters[start..end]);

    void Shorten(int index, float width)
    {
        var line = Lines[index];
        Lines[index] = Line(line.Start, EndWithin(line, width), line.Top) with { Size = line.Size };
    }

    int LinesFitting(float height) => Math.Max(1, Lines.Count(line => line.Bottom <= height + Tolerance));

    int EndWithin(TextLine line, float width)
    {
        var end = line.Start;
        for (var x = 0f; end < line.End && (x += AdvanceOf(Letters[end])) <= width + Tolerance;)
            end++;
        return end;
    }

    int EndOfLine(int start, float width)
    {
        var letters = Letters;
        var lastChance = start;
        var x = 0f;
        for (var i = start; i < letters.Length; i++)
        {
            if (letters[i].IsLineBreak)
                return i;
            if (i > start && LineBreaks.Allowed(letters[i - 1], letters[i]))
                lastChance = i;
            x += AdvanceOf(letters[i]);
            if (i > start && x > width + Tolerance && !letters[i].IsBlank)
            {
                if (lastChance > start)
                    return lastChance;
                SplitWords++;
                return i;
            }
        }
        return letters.Length;
    }

    TextLine Line(int start, int end, float top)
    {
        var letters = Letters[start..end];
        var wrapped = end < Letters.Length && !Letters[end].IsLineBreak;
        while (wrapped && letters is [.., { IsBlank: true }])
            letters = letters[..^1];

        var width = 0f;
        var size = letters.IsEmpty ? FontSize : 0;
        foreach (ref readonly var letter in letters)
        {
            width += AdvanceOf(letter);
            size = Math.Max(size, SizeOf(letter));
        }
        return new TextLine(start, wrapped && Ellipsis is not null ? start + letters.Length : end, width, size, top);
    }
}
