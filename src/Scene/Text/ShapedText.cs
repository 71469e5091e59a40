using System.Globalization;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;

namespace Vesk.Scene;

/// <summary>A glyph and its place within its character, in ems with y upward.</summary>
readonly record struct Glyph(ushort Id, Vector2 Offset);

/// <summary>One character as a reader sees it, however many code units and glyphs it takes.</summary>
record struct Letter(int Index, int Length, int CodePoint, CharacterStyle Style, FontFace? Face)
{
    /// <summary>In ems.</summary>
    public float Advance;

    public int FirstGlyph;
    public int GlyphCount;

    public readonly bool IsLineBreak => CodePoint is '\n' or '\r';

    public readonly bool IsBlank => CodePoint is ' ' or '\t';
}

/// <summary>A string turned into letters and glyphs, independent of font size and box.</summary>
sealed class ShapedText
{
    public ShapedText(string text, bool bold, bool readMarks, Fonts fonts)
    {
        Length = text.Length;
        Split(text, new Markup(bold), readMarks, fonts);

        var letters = CollectionsMarshal.AsSpan(Letters);
        for (int start = 0, end = 1; start < letters.Length; start = end++)
        {
            while (end < letters.Length && Continues(letters[end - 1], letters[end]))
                end++;
            if (letters[start].Face is { } face)
                Shape(text, letters[start..end], face, fonts.Buffer);
        }
    }

    /// <summary>The length of the string, marks included.</summary>
    public int Length { get; }

    public List<Letter> Letters { get; } = [];

    public List<Glyph> Glyphs { get; } = [];

    static bool Continues(in Letter before, in Letter next) =>
        before.Face == next.Face && before.Index + before.Length == next.Index;

    void Split(string text, Markup markup, bool readMarks, Fonts fonts)
    {
        for (int index = 0, length; index < text.Length; index += length)
        {
            var rest = text.AsSpan(index);
            length = readMarks ? markup.Read(rest) : 0;
            if (length > 0)
                continue;
            length = StringInfo.GetNextTextElementLength(rest);
            Rune.DecodeFromUtf16(rest, out var rune, out _);
            var style = markup.Style;
            var face = Rune.IsControl(rune) ? null : fonts.For(rune.Value, style.Bold);
            Letters.Add(new Letter(index, length, rune.Value, style, face) { Advance = rune.Value == '\t' ? 1 : 0 });
        }
    }

    void Shape(string text, Span<Letter> run, FontFace face, HarfBuzzSharp.Buffer buffer)
    {
        buffer.ClearContents();
        buffer.AddUtf16(text, run[0].Index, run[^1].Index + run[^1].Length - run[0].Index);
        buffer.Direction = HarfBuzzSharp.Direction.LeftToRight;
        buffer.GuessSegmentProperties();
        face.Shape(buffer);

        var infos = buffer.GetGlyphInfoSpan();
        var positions = buffer.GetGlyphPositionSpan();
        var next = 0;
        foreach (ref var letter in run)
        {
            letter.FirstGlyph = Glyphs.Count;
            for (; next < infos.Length && infos[next].Cluster < letter.Index + letter.Length; next++)
            {
                var offset = new Vector2(positions[next].XOffset, positions[next].YOffset) / FontFace.UnitsPerEm;
                Glyphs.Add(new Glyph((ushort)infos[next].Codepoint, offset + new Vector2(letter.Advance, 0)));
                letter.Advance += positions[next].XAdvance / FontFace.UnitsPerEm;
            }
            letter.GlyphCount = Glyphs.Count - letter.FirstGlyph;
        }
    }
}
