using System.Numerics;

namespace Vesk.Scene;

public partial class Text
{
    /// <summary>
    /// The place before a code unit of the string: a rectangle without width and as high as its line, in local units.
    /// </summary>
    public Rect CaretAt(int index)
    {
        var text = Layout;
        var line = text.Lines.LastOrDefault(candidate => text.IndexOf(candidate.Start) <= index, text.Lines[0]);
        var origin = Origin(text);
        var x = origin.X + StartOf(line);
        for (var i = line.Start; i < line.End && text.Letters[i].Index + text.Letters[i].Length <= index; i++)
            x += text.AdvanceOf(text.Letters[i]);
        return new Rect(x, origin.Y - line.Bottom, 0, line.Height);
    }

    /// <summary>The place in the string that is nearest to a point; it never lies inside a character.</summary>
    public int IndexAt(Vector2 local)
    {
        var text = Layout;
        var origin = Origin(text);
        var line = text.Lines.MinBy(candidate => Math.Abs(origin.Y - local.Y - (candidate.Top + candidate.Bottom) / 2));
        var x = origin.X + StartOf(line);
        for (var i = line.Start; i < line.End; i++)
        {
            var advance = text.AdvanceOf(text.Letters[i]);
            if (local.X < x + advance / 2)
                return text.IndexOf(i);
            x += advance;
        }
        return text.IndexOf(line.End);
    }

    /// <summary>0 at the left or top, 1 at the right or bottom.</summary>
    Vector2 Alignment => new Vector2((int)Align % 3, (int)Align / 3) / 2;

    /// <summary>The point of the first line's top to which all lines are aligned.</summary>
    Vector2 Origin(TextLayout text)
    {
        var rect = Node.Rect;
        return new Vector2(rect.Min.X + rect.Width * Alignment.X, rect.Max.Y - (rect.Height - text.Height) * Alignment.Y);
    }

    float StartOf(in TextLine line) => -line.Width * Alignment.X;
}
