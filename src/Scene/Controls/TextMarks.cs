/*
 * Turns indices in a label's text into rectangles when Show is called, and paints them in Draw.
 * Show must run again after the label's text changes, as the rectangles are kept. ShowsCaret can
 * change without it, which is how the caret blinks.
 */
namespace Vesk.Scene;

/// <summary>Draws an input field's caret, its selection, and the line under what an input method has gathered.</summary>
sealed class TextMarks : Graphic
{
    const float Stroke = 3;
    const float SelectionOpacity = 0.25f;

    readonly List<Rect> lines = [];
    bool underlines;

    public TextMarks() => CatchesPointer = false;

    internal bool ShowsCaret { get; set; }

    internal Rect Caret { get; private set; }

    internal void Show(Text label, int caret, int anchor, bool asUnderline)
    {
        Caret = label.CaretAt(caret);
        underlines = asUnderline;
        lines.Clear();
        // Either index may lie outside the visible text after scrolling, so the range is cut at
        // both ends.
        var end = Math.Min(Math.Max(caret, anchor), label.VisibleCharacters);
        for (var i = Math.Max(0, Math.Min(caret, anchor)); i <= end && caret != anchor; i++)
        {
            var place = label.CaretAt(i);
            // Places at the same height grow into one rectangle, so a selection over two lines
            // gives two.
            if (lines is [.., var line] && line.Y == place.Y)
                lines[^1] = Rect.Between(line.Min, place.Max);
            else
                lines.Add(place);
        }
    }

    protected internal override void Draw(Painter painter)
    {
        var color = underlines ? Color : Color.WithAlpha(SelectionOpacity);
        foreach (var line in lines)
            painter.Box(underlines ? line with { Height = Stroke } : line, color);
        // A selection hides the caret, an underline does not.
        if (ShowsCaret && (underlines || lines.Count == 0))
            painter.Box(Caret with { Width = Stroke }, Color, Stroke / 2);
    }
}
