/*
 * Paints one line of a song as a PNG, from bars whose edges and sign positions the caller has
 * already set. Paint scales the canvas and runs a StaffPainter once for a single staff, or once
 * for each hand. Each run engraves its own strokes into bars, then Draw lays down the staff, its
 * head and the contents of the bars. Both staves take horizontal positions from the same StaffBar
 * array through XAt, which keeps simultaneous notes aligned. They also share one pen: Draw sets
 * its colour, and each shape sets the style and width it needs.
 */
using SkiaSharp;
using Vesk.App.Notation;

namespace Vesk.Songs;

/// <summary>A bar on a line of the staff, with the middle of each of its signs.</summary>
public sealed record StaffBar(float Left, float Right, (Sign Sign, float X)[] Signs)
{
    /// <summary>Where a moment of the bar stands, also between two signs.</summary>
    public float XAt(int tick)
    {
        // The first sign that ends after the tick holds it, so a tick on a boundary belongs to the
        // later sign. The tick must lie before the end of the last sign, or the index is -1 and
        // the lookup throws.
        var index = Array.FindIndex(Signs, placed => placed.Sign.End > tick);
        var (sign, x) = Signs[index];
        var next = index + 1 < Signs.Length ? Signs[index + 1].X : Right;
        // With a sign from tick 0 to 480 at x 100 and the next at 200, tick 120 stands at 125.
        // After the last sign the bar's right edge takes the place of the next one.
        return x + (next - x) * (tick - sign.Start) / sign.Length;
    }
}

/// <summary>
/// Draws one line of a keyboard song in dark ink on a clear ground: one staff, or one for each hand if they play together.
/// </summary>
/// <param name="middle">The height of the middle line.</param>
/// <param name="upper">That of the staff at which the lines between bars begin.</param>
public sealed class StaffPainter(
    SKCanvas canvas, SKPaint pen, Tune tune, IReadOnlyList<Stroke> strokes, float middle, float upper)
{
    public const int Width = 1800;
    public const int Height = 216;
    const float Gap = 20;
    const float Left = 30;
    const float KeyStart = 124;
    const float KeySignWidth = 20;
    const float HeadRadius = 13;
    const float StemLength = 62;
    const float StemWidth = 3.2f;
    const float MiddleOfOne = 95;

    /// <summary>The scale at which two staves fit into the height of one.</summary>
    const float ScaleOfTwo = 0.68f;
    /// <summary>
    /// In units before scaling, of which 216 / 0.68 gives about 317 in height. The outer lines lie
    /// at 88 - 40 = 48 and 252 + 40 = 292, and the brace is 244 long to span them, so these values
    /// change together.
    /// </summary>
    const float MiddleOfUpper = 88;
    const float MiddleOfLower = 252;

    /// <summary>Hangs from the top line of the upper staff to the bottom line of the lower one.</summary>
    const string Brace = "M0 0V244M-9 0C-26 34 0 88-18 122C0 156-26 210-9 244";

    static readonly SKColor Ink = new(0xFF1E2452);
    static readonly SKColor Lines = new(0xFF4A5284);

    /// <summary>Where the signs of a key stand on the treble staff, in steps above its middle line.</summary>
    public static readonly int[] SharpPlaces = [4, 1, 5, 2, -1, 3, 0];
    static readonly int[] FlatPlaces = [0, 3, -1, 2, -2, 1, -3];

    /// <summary>
    /// A single right-hand stop is enough for the treble clef, while an empty list of strokes gives
    /// the bass clef.
    /// </summary>
    readonly bool isBass = strokes.All(stroke => stroke.Stops.All(stop => stop.IsLeftHand));
    readonly Sign[][] bars = Engraver.Bars(tune, strokes);

    /// <summary>
    /// With two sharps, or two flats, the metre stands at 124 + 40 + 12 = 176 and the music begins
    /// at 200.
    /// </summary>
    public static float MusicStart(Tune tune) => MetreX(tune) + 24;

    public static float ScaleOf(Song song) => song.PlaysHandsTogether ? ScaleOfTwo : 1;

    public static byte[] Paint(Song song, StaffBar[] line)
    {
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height));
        using var pen = new SKPaint { IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
        surface.Canvas.Scale(ScaleOf(song));
        if (song.PlaysHandsTogether)
        {
            DrawStaff(song.StrokesOf(isLeftHand: false), MiddleOfUpper, MiddleOfUpper);
            DrawStaff(song.StrokesOf(isLeftHand: true), MiddleOfLower, MiddleOfUpper);
        }
        else
        {
            DrawStaff(song.Strokes, MiddleOfOne, MiddleOfOne);
        }
        using var picture = surface.Snapshot();
        using var png = picture.Encode();
        return png.ToArray();

        void DrawStaff(IReadOnlyList<Stroke> strokes, float middle, float upper) =>
            new StaffPainter(surface.Canvas, pen, song.Tune, strokes, middle, upper).Draw(line);
    }

    static float MetreX(Tune tune) => KeyStart + KeySignWidth * Math.Abs(tune.Sharps) + 12;

    /// <summary>
    /// Place 0 is the middle line and each step is 10 units up. Even places from -4 to 4 are the
    /// lines, odd ones the spaces.
    /// </summary>
    float Y(int place) => middle - place * Gap / 2;

    void Draw(StaffBar[] line)
    {
        pen.Color = Lines;
        for (var place = -4; place <= 4; place += 2)
            Line(Left, Y(place), line[^1].Right, Y(place), 2);
        // For the lower staff this is the top line of the upper one, so its bar lines also cross
        // the gap between the staves. On a single staff upper equals middle, which also leaves out
        // the brace below.
        var top = upper - 2 * Gap;
        foreach (var bar in line)
            Line(bar.Right, top, bar.Right, Y(-4), 2);

        pen.Color = Ink;
        // The thick closing stroke appears only on the line that reaches the end of the tune.
        if (line[^1].Signs[^1].Sign.End == tune.Length)
            Box(line[^1].Right + 4, top - 1, 7, Y(-4) - top + 2);
        if (upper < middle)
            Glyph(Brace, Left, top, 5);
        DrawHead();
        foreach (var bar in line)
            DrawBar(bar);
    }

    void DrawHead()
    {
        Glyph(isBass ? StaffGlyphs.BassClef : StaffGlyphs.TrebleClef, Left + 42, Y(isBass ? 2 : -2), 6.5f);
        // A negative count of sharps means flats. The bass staff carries the same signs two steps
        // lower: F sharp moves from place 4 to place 2.
        foreach (var (index, place) in (tune.Sharps > 0 ? SharpPlaces : FlatPlaces).Take(Math.Abs(tune.Sharps)).Index())
            Glyph(Accidental(Math.Sign(tune.Sharps)), KeyStart + index * KeySignWidth, Y(isBass ? place - 2 : place), 3);
        Glyph(StaffGlyphs.Digits[tune.Beats], MetreX(tune), Y(2), 5);
        Glyph(StaffGlyphs.Digits[tune.BeatType], MetreX(tune), Y(-2), 5);
    }

    void DrawBar(StaffBar bar)
    {
        // Alterations already shown in this bar, by place; a new bar starts again from the key.
        var altered = new Dictionary<int, int>();
        var group = new List<(Sign Sign, float X)>();
        // These are this staff's own signs, which may differ in rhythm from those in the StaffBar,
        // so positions are found by tick and not by index.
        var signs = bars[bar.Signs[0].Sign.Start / tune.Bar];
        foreach (var (index, sign) in signs.Index())
        {
            var x = bar.XAt(sign.Start);
            if (sign.Stroke == null)
            {
                DrawRest(sign, sign.Length == tune.Bar ? (bar.Left + bar.Right) / 2 : x);
                continue;
            }
            foreach (var stop in sign.Stroke.Stops)
                DrawNoteHead(sign, Spelling.Of(stop.Pitch, tune.Sharps), x, altered);
            // A tie out of the bar's last sign runs 40 units past the bar line, as the next note
            // has no position here.
            if (sign.StartsTie)
                DrawTie(sign, x, index + 1 < signs.Length ? bar.XAt(sign.End) : bar.Right + 2 * Gap);

            group.Add((sign, x));
            // A sign without a beam closes a group of its own; beamed signs collect until the beam
            // ends, because stem direction and length depend on the whole group.
            if (sign.Beams[0] is Beam.Beam_none or Beam.Beam_end)
            {
                DrawStems(group);
                group.Clear();
            }
        }
    }

    void DrawRest(Sign rest, float x)
    {
        if (rest.Length == tune.Bar || rest.Value >= Ticks.Half)
        {
            // A rest that fills the bar is drawn as a whole rest in any metre, hanging from the
            // line at place 2. A half rest sits on the middle line.
            Box(x - 14, rest.Length == tune.Bar || rest.Value == Ticks.Whole ? Y(2) : Y(1), 28, Gap / 2);
        }
        else if (rest.Value == Ticks.Quarter)
        {
            Glyph(StaffGlyphs.QuarterRest, x, Y(0), 5);
        }
        else
        {
            // One hook for an eighth and another for each halving, so a sixteenth gets two, the
            // second lower and further left.
            for (int value = Ticks.Eighth, hook = 0; value >= rest.Value; value /= 2, hook++)
                Glyph(StaffGlyphs.RestHook, x - 5 * hook, Y(0) + 18 * hook, 4);
        }
    }

    void DrawNoteHead(Sign sign, Spelling pitch, float x, Dictionary<int, int> altered)
    {
        var place = Place(pitch);
        for (var ledger = 6; ledger <= Math.Abs(place); ledger += 2)
            Line(x - 21, Y(ledger * Math.Sign(place)), x + 21, Y(ledger * Math.Sign(place)), 2);
        // In a key with one sharp, the first F natural of a bar gets a natural sign, a second at
        // that place gets none, and a later F sharp gets a sharp. The end of a tie shows no sign
        // and leaves the record untouched.
        if (pitch.Alter != altered.GetValueOrDefault(place, Spelling.AlterInKey(pitch.Letter, tune.Sharps)) && !sign.EndsTie)
        {
            Glyph(Accidental(pitch.Alter), x - 28, Y(place), 3);
            altered[place] = pitch.Alter;
        }
        // Setting the lowest bit lifts a dot from a line into the space above, from 2 to 3 or -2
        // to -1, and leaves odd places alone.
        if (sign.IsDotted)
            Dot(x + 24, Y(place | 1));

        canvas.Save();
        canvas.RotateDegrees(-20, x, Y(place));
        pen.Style = sign.Value >= Ticks.Half ? SKPaintStyle.Stroke : SKPaintStyle.StrokeAndFill;
        pen.StrokeWidth = 4;
        canvas.DrawOval(x, Y(place), HeadRadius - 1.5f, 7.5f, pen);
        canvas.Restore();
    }

    /// <summary>The stems of one note, or of notes under one beam, which is drawn level.</summary>
    void DrawStems(List<(Sign Sign, float X)> group)
    {
        var places = group.SelectMany(note => Places(note.Sign)).ToList();
        // The outermost notes decide: places -3 and 1 add up to -2, so stems point up. A sum of
        // zero points them down.
        var up = places.Min() + places.Max() < 0 ? 1 : -1;
        var tip = Y(up > 0 ? places.Max() : places.Min()) - up * StemLength;
        var side = up * (HeadRadius - 1.5f);
        foreach (var (index, (sign, x)) in group.Index())
        {
            var foot = up > 0 ? Places(sign).Min() : Places(sign).Max();
            // The mark goes on the side away from the stem, two or three steps off and in a space:
            // foot -3 gives -5 and foot -4 gives -7. The extra -1 makes up for | 1 rounding
            // upwards.
            DrawArticulation(sign.Stroke!, x, Y((foot - 2 * up + (up > 0 ? -1 : 0)) | 1));
            if (sign.Value < Ticks.Whole)
                Line(x + side, Y(foot) - 3 * up, x + side, tip, StemWidth);
            for (var level = 0; level < sign.Flags; level++)
            {
                // Further flags and beams stack from the tip back towards the heads.
                var y = tip + up * level * 14;
                if (group.Count == 1)
                    Glyph(StaffGlyphs.Flag, x + side, y, 4, flip: up < 0);
                else if (sign.Beams[level] is Beam.Beam_begin or Beam.Beam_continue)
                    Box(x + side, y - 4, group[index + 1].X - x, 8);
                else if (sign.Beams[level] == Beam.Beam_none)
                    Box(x + side - (index > 0 ? 18 : 0), y - 4, 18, 8);
            }
        }
        if (group[0].Sign.IsTriplet)
            Glyph(StaffGlyphs.Digits[3], group.Average(note => note.X) + side, tip - up * 22, 3);
    }

    void DrawArticulation(Stroke stroke, float x, float y)
    {
        if (stroke.Has(Marks.Staccato))
            Dot(x, y);
        else if (stroke.Has(Marks.Accent))
            Glyph(StaffGlyphs.Accent, x, y, 3);
    }

    void DrawTie(Sign sign, float from, float to)
    {
        // A whole number keeps the decimal separator of the current culture out of the path text.
        // Heads at 100 and 200 give a span of 74, from 113 to 187.
        var span = (int)(to - from - 2 * HeadRadius);
        foreach (var place in Places(sign))
            Glyph($"M0 12Q{span / 2} 30 {span} 12", from + HeadRadius, Y(place), 3, flip: place >= 0);
    }

    IEnumerable<int> Places(Sign sign) => sign.Stroke!.Stops.Select(stop => Place(Spelling.Of(stop.Pitch, tune.Sharps)));

    /// <summary>Steps above the middle line.</summary>
    int Place(Spelling pitch) => pitch.Step - (isBass ? new Spelling('D', 0, 3) : new Spelling('B', 0, 4)).Step;

    static string Accidental(int alter) =>
        alter switch { > 0 => StaffGlyphs.Sharp, < 0 => StaffGlyphs.Flat, _ => StaffGlyphs.Natural };

    void Glyph(string outline, float x, float y, float width, bool flip = false)
    {
        using var path = SKPath.ParseSvgPathData(outline);
        pen.Style = SKPaintStyle.Stroke;
        pen.StrokeWidth = width;
        canvas.Save();
        canvas.Translate(x, y);
        // Scaling after the move mirrors the outline about its own anchor height, not about the
        // top of the canvas.
        canvas.Scale(1, flip ? -1 : 1);
        canvas.DrawPath(path, pen);
        canvas.Restore();
    }

    void Line(float x0, float y0, float x1, float y1, float width)
    {
        pen.Style = SKPaintStyle.Stroke;
        pen.StrokeWidth = width;
        canvas.DrawLine(x0, y0, x1, y1, pen);
    }

    void Box(float x, float y, float width, float height)
    {
        pen.Style = SKPaintStyle.Fill;
        canvas.DrawRect(x, y, width, height, pen);
    }

    void Dot(float x, float y)
    {
        pen.Style = SKPaintStyle.Fill;
        canvas.DrawCircle(x, y, 4, pen);
    }
}
