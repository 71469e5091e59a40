/*
 * Draws notes and a rest in fixed units on a canvas that is first moved to x and y and scaled to
 * the wanted height. Draw picks head, dot, stem and flag from the length, and DrawHead tilts and
 * flattens the head in a canvas state of its own. That state is given back on every return, so
 * stem and flag stay upright.
 */
using SkiaSharp;

namespace Vesk.Songs;

/// <summary>A note as it is written, by how long it lasts.</summary>
static class NoteSign
{
    const float Height = 92;
    const float RestHeight = 60;
    const float HeadRadius = 13;
    const float Slope = -20;
    const float Pen = 5;

    /// <param name="halfBeats">1 to 8, but neither 5 nor 7.</param>
    public static void Draw(Easel easel, float x, float y, float height, int halfBeats, SKColor ink)
    {
        var isWhole = halfBeats == 8;
        // Among the allowed lengths only 3 and 6 are dotted: 2 and 4 with half as much again.
        var isDotted = halfBeats % 3 == 0;
        using var kept = easel.Keep();
        easel.Canvas.Translate(x, y);
        easel.Canvas.Scale((isWhole ? 1.4f : 1) * height / Height);
        // Moves the origin to the middle of the head. 33 units down lets head and stem reach from
        // -46 to 46 around y; 8 to the left makes room for a dot or flag.
        easel.Canvas.Translate(halfBeats == 1 || isDotted ? -8 : 0, isWhole ? 0 : Height / 2 - HeadRadius);
        DrawHead(easel, isFilled: halfBeats < 4, ink);
        if (isDotted)
            easel.Disc(HeadRadius + 16, -2, 8, Palette.Red);
        if (isWhole)
            return;
        var foot = new SKPoint(HeadRadius, -4);
        var tip = new SKPoint(HeadRadius, HeadRadius - Height + Pen / 2);
        easel.Line(foot, tip, Pen, ink);
        if (halfBeats > 1)
            return;
        easel.Canvas.Translate(tip.X, tip.Y);
        easel.Stroke(StaffGlyphs.Flag, Pen, ink);
    }

    /// <summary>The rest of one beat.</summary>
    public static void DrawRest(Easel easel, float x, float y, float height, SKColor ink)
    {
        using var kept = easel.Keep();
        easel.Canvas.Translate(x, y);
        easel.Canvas.Scale(height / RestHeight);
        easel.Stroke(StaffGlyphs.QuarterRest, Pen, ink);
    }

    static void DrawHead(Easel easel, bool isFilled, SKColor ink)
    {
        using var kept = easel.Keep();
        easel.Canvas.RotateDegrees(Slope);
        easel.Canvas.Scale(1.2f, 0.9f);
        if (isFilled)
            easel.Disc(0, 0, HeadRadius, ink);
        else
            easel.Ring(0, 0, HeadRadius - Pen / 2, Pen, ink);
    }
}
