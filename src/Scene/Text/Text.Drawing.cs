using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Vesk.Scene;

public partial class Text
{
    // One blob for each colour, placed relative to the origin with y downward, so moving the text keeps them.
    (SKTextBlob Blob, Color? Color)[]? blobs;
    SKRect blobBounds;

    readonly record struct RunStyle(FontFace Face, float Size, Color? Color);

    readonly record struct PlacedGlyph(RunStyle Style, ushort Id, SKPoint Position);

    protected internal override bool IsInvisible => base.IsInvisible || Value.Length == 0;

    protected internal override Rect Bounds
    {
        get
        {
            var origin = Origin(Prepare());
            var glyphs = new Rect(origin.X + blobBounds.Left, origin.Y - blobBounds.Bottom, blobBounds.Width, blobBounds.Height);
            return glyphs.Grow(OutlineWidth);
        }
    }

    protected internal override void Draw(Painter painter)
    {
        var origin = Origin(Prepare());
        if (OutlineWidth > 0)
        {
            foreach (var (blob, _) in blobs!)
                painter.Glyphs(blob, origin, Faded(OutlineColor), 2 * OutlineWidth);
        }
        foreach (var (blob, color) in blobs!)
            painter.Glyphs(blob, origin, color is { } marked ? Faded(marked) : ShownColor);
    }

    Color Faded(Color color) => color with { A = color.A * Color.A };

    TextLayout Prepare()
    {
        var text = Layout;
        if (blobs is not null)
            return text;
        blobs = [.. Place(text).GroupBy(glyph => glyph.Style.Color).Select(group => (BuildBlob(group), group.Key))];
        blobBounds = blobs.Select(entry => entry.Blob.Bounds).DefaultIfEmpty().Aggregate(SKRect.Union);
        return text;
    }

    List<PlacedGlyph> Place(TextLayout text)
    {
        var shifts = new Vector2[Value.Length];
        foreach (var modifier in Node.Components.Where(component => component.Enabled).OfType<ITextModifier>())
            modifier.Shift(this, shifts);

        var placed = new List<PlacedGlyph>(text.Text.Glyphs.Count);
        var pen = Vector2.Zero;
        foreach (var line in text.Lines)
        {
            pen = new Vector2(StartOf(line), -line.Baseline);
            foreach (var letter in text.Letters[line.Start..line.End])
                PlaceLetter(text.Text, letter, shifts[letter.Index]);
        }
        foreach (var letter in text.Ellipsis?.Letters ?? [])
            PlaceLetter(text.Ellipsis!, letter, default);
        return placed;

        void PlaceLetter(ShapedText source, Letter letter, Vector2 shift)
        {
            var style = new RunStyle(letter.Face!, text.SizeOf(letter), letter.Style.Color);
            foreach (var glyph in CollectionsMarshal.AsSpan(source.Glyphs).Slice(letter.FirstGlyph, letter.GlyphCount))
            {
                var at = pen + shift + glyph.Offset * style.Size;
                placed.Add(new PlacedGlyph(style, glyph.Id, new SKPoint(at.X, -at.Y)));
            }
            pen.X += text.AdvanceOf(letter);
        }
    }

    static SKTextBlob BuildBlob(IEnumerable<PlacedGlyph> glyphs)
    {
        using var builder = new SKTextBlobBuilder();
        foreach (var run in glyphs.GroupBy(glyph => glyph.Style))
        {
            var font = run.Key.Face.AtSize(run.Key.Size);
            builder.AddPositionedRun([.. run.Select(glyph => glyph.Id)], font, [.. run.Select(glyph => glyph.Position)]);
        }
        return builder.Build()!;
    }

    void DropGlyphs()
    {
        foreach (var (blob, _) in blobs ?? [])
            blob.Dispose();
        blobs = null;
    }
}
