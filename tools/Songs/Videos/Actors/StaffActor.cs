/*
 * Draws a staff with a treble clef and optional sharps, then adds the shot's tones from left to
 * right as their times come. Heights are counted in steps from the lowest line, each half a
 * LineGap, and all drawing hangs on the y of that line.
 */
using SkiaSharp;

namespace Vesk.Songs;

/// <summary>Five lines that roll in, and on them each note as it is played.</summary>
public sealed class StaffActor(Entrance entrance) : Actor(entrance, SKRect.Create(40, 24, 1200, 300))
{
    const float LineGap = 33;
    const int LowestLineKey = 64;
    /// <summary>
    /// Counted in steps from the lowest line, not in lines.
    /// </summary>
    const int MiddleLine = 4;

    protected override void Draw(Easel easel, double time)
    {
        easel.Window(Place, Palette.White, Palette.Edge);
        var bottom = Place.MidY + 2 * LineGap;
        for (var line = 0; line < 5; line++)
        {
            // Each line starts 0.15 seconds after the one below it.
            var right = float.Lerp(Place.Left + 40, Place.Right - 40, Motion.Ease(time - Start - 0.15 * line));
            easel.Line(new(Place.Left + 40, bottom - line * LineGap), new(right, bottom - line * LineGap), 3, Palette.Ink);
        }
        DrawSign(easel, StaffGlyphs.TrebleClef, 120, bottom - LineGap);
        foreach (var (index, place) in StaffPainter.SharpPlaces.Take((int)Line.Setting("sharps", 0)).Index())
            DrawSign(easel, StaffGlyphs.Sharp, 190 + index * LineGap, Place.MidY - place * LineGap / 2);

        // All tones of the shot count, not just those already heard, so notes keep their places.
        // On 1200 pixels, 5 tones are 170 apart and 10 are 90.
        var spacing = Math.Min(170, (Place.Width - 300) / Math.Max(1, Shot.Tones.Count));
        foreach (var (index, tone) in Shot.Tones.Index().Where(each => each.Item.Time <= time))
        {
            // Pitch 67 lies two steps above 64, thus on the second line.
            var steps = Spelling.Of(tone.Stop.Pitch, 0).Step - Spelling.Of(LowestLineKey, 0).Step;
            var (x, y) = (Place.Left + 280 + index * spacing, bottom - steps * LineGap / 2);
            if (tone.SoundsAt(time))
                easel.Disc(x, y, LineGap, Palette.Yellow.Faded(0.8));
            // Two steps down, as for pitch 60, is one LineGap below the staff, where the note
            // needs a line of its own.
            if (steps <= -2)
                easel.Line(new(x - 38, bottom + LineGap), new(x + 38, bottom + LineGap), 3, Palette.Ink);
            easel.Box(Easel.Around(x, y, 46, LineGap - 3), LineGap / 2, Palette.Ink);
            // Notes below the middle line have the stem up on the right, others down on the left.
            var up = steps < MiddleLine ? 1 : -1;
            easel.Line(new(x + 21 * up, y), new(x + 21 * up, y - 3 * LineGap * up), 4, Palette.Ink);
            easel.Text(KeysActor.NameOf(tone.Stop.Pitch), x, y, 24, Palette.White);
        }
    }

    void DrawSign(Easel easel, string outline, float x, float y)
    {
        using var kept = easel.Keep();
        easel.Canvas.Translate(Place.Left + x, y);
        easel.Canvas.Scale(LineGap / 20);
        easel.Stroke(outline, 4, Palette.Ink);
    }
}
