using Vesk.App.Practice;

namespace Vesk.App.Notation;

/// <summary>Draws a chord's name and diagram above a measure, the thickest string on the left.</summary>
static class TabHarmony
{
    const float Cell = 16;
    const int Frets = 4;
    const float Nut = -118;
    const float DotRadius = 7.5f;

    /// <returns>Where the next diagram may begin.</returns>
    public static float SetHarmony(Ink ink, Harmony_Node harmony, float left, int strings)
    {
        var look = ChordLook.Of(harmony);
        var right = left + (strings - 1) * Cell;
        ink.Label(look.Name, (left + right) / 2, Nut - 36, ChordLook.SmallFont);
        ink.Label(look.FirstFret, right + 20, Nut + Cell / 2, ChordLook.FirstFretFont);
        for (var fret = 0; fret <= Frets; fret++)
            ink.Line(left, Nut + fret * Cell, right, Nut + fret * Cell, fret == 0 && look.FirstFret == "" ? 5 : 1.5f);

        for (var _string = 1; _string <= strings; _string++)
        {
            var x = right - (_string - 1) * Cell;
            var fret = harmony.frame_notes[_string - 1] - 1;
            ink.Line(x, Nut, x, Nut + Frets * Cell, 1.5f);
            if (fret == 0)
            {
                ink.Dot(x, Nut - 11, 5, stroke: 1.8f);
            }
            else if (fret < 0)
            {
                ink.Path(new(x, Nut - 11), 1.8f, -4, -4, 4, 4, 0, 0, 4, -4, -4, 4);
            }
            else
            {
                var side = x - DotRadius;
                var top = Nut + (fret - Math.Max(harmony.first_frets, 1) + 0.5f) * Cell - DotRadius;
                var width = (_string - look.BarreEnd(harmony, _string)) * Cell + 2 * DotRadius;
                ink.Box(side, top, width, 2 * DotRadius, VeskTools.FingerColor(look.FingerOn(_string)), DotRadius);
                ink.Box(side, top, width, 2 * DotRadius, radius: DotRadius, stroke: 1.8f);
            }
        }
        return right + 2.5f * Cell;
    }
}
