/*
 * Draws touches as blocks that move left as time passes and meet a fixed yellow line when they
 * sound. Draw turns each time into an x by its distance from now times Speed, then picks one of
 * four forms for the touch: a box for strums and touches without stops, a note sign when beats are
 * counted, blocks in lanes, or blocks that name their strings. The vertical layout comes from
 * BlockHeight, Margin and Spread, which must agree with each other.
 */
using SkiaSharp;

namespace Vesk.Songs;

/// <summary>
/// The app's note roll: what is played runs towards the time line. It has only the notes of one sentence at a time, since each may
/// be shown alone.
/// </summary>
public sealed class RollActor(Entrance entrance) : Actor(entrance, entrance.Shot.Film.Strings == null
    ? KeysActor.Desk
    : BoardActor.DeskOf(entrance.Shot))
{
    const float Gap = 5;
    const float NameHeight = 36;

    static readonly (Marks Marks, string Text)[] Letters =
        [(Marks.HammerOn, "H"), (Marks.PullOff, "P"), (Marks.Slide, "S"), (Marks.PalmMute, "P.M."), (Marks.Chop, "×")];

    /// <summary>
    /// DrawSign takes the first match and looks here before Letters, so the order decides which
    /// sign a touch with several marks gets.
    /// </summary>
    static readonly (Marks Marks, string Picture)[] Drawings =
        [(Marks.Bend, "mark-bend"), (Marks.Vibrato, "mark-vibrato"), (Marks.Knock, "slap")];

    public override IEnumerable<string> Pictures => Drawings.Select(each => each.Picture).Append("mark-thumb");

    /// <summary>Whole pixels a frame: then the encoder only has to say that the blocks have moved.</summary>
    float Speed => MathF.Round((float)Line.Setting("speed", 180) * PixelsPerFrame) / PixelsPerFrame;

    /// <summary>
    /// How far one unit of speed moves the roll in a frame. If this were 0.05, a speed of 175 would
    /// give 8.75 pixels, which Speed rounds to 9 and so becomes 180.
    /// </summary>
    float PixelsPerFrame => Film.Scale / Shot.Film.FrameRate;

    float TimeLine => Place.Left + Place.Width * 0.22f;

    /// <summary>
    /// Two margins of 0.75 blocks and the steps between n lanes make n + 0.5 blocks, so uncapped
    /// lanes lie exactly one block apart. With 4 strings and a height of 225, blocks are 50 high;
    /// above 243 the cap of 54 holds and the lanes spread out.
    /// </summary>
    float BlockHeight => Math.Min(54, Place.Height / (Shot.Film.Strings == null ? 5 : Strings.Open.Length + 0.5f));

    float Margin => BlockHeight * 0.75f;

    /// <summary>
    /// Highest pitch first, so that it gets the top row. The list is kept after the first read, so
    /// the shot's touches must be complete by then.
    /// </summary>
    int[] Keys => field ??= [.. Shot.Touches.SelectMany(touch => touch.Stops).Select(stop => stop.Pitch).Distinct()
        .OrderDescending()];

    /// <summary>
    /// Lanes have the thin string on top. Where the instrument is seen as in a mirror, with the thick one on top, its notes follow
    /// each other in a single lane instead, and each names its string.
    /// </summary>
    bool HasLanes => !CountsBeats && (Shot.Instrument is not BoardActor || Shot.TurnsAt != null);

    /// <summary>Whether the blocks bear the signs of their notes, for lessons about rhythm.</summary>
    bool CountsBeats => Line.Words is ["beats"];

    protected override void Draw(Easel easel, double time)
    {
        easel.Window(Place, Palette.Ink, Palette.Night);
        // Without strings the length is null and the comparison is false, so a keyboard's roll
        // gets no lane lines.
        for (var number = 1; HasLanes && number <= Shot.Film.Strings?.Open.Length; number++)
            easel.Line(new(Place.Left, LaneY(number)), new(Place.Right, LaneY(number)), 2, Palette.White.Faded(0.3));
        foreach (var beat in Shot.Beats)
        {
            var x = TimeLine + (float)(beat.Time - time) * Speed;
            if (x > Place.Left && x < Place.Right)
                easel.Line(new(x, Place.Top), new(x, Place.Bottom), 2, Palette.White.Faded(0.16));
        }
        if (CountsBeats)
            DrawRests(easel, time);
        easel.Line(new(TimeLine, Place.Top), new(TimeLine, Place.Bottom), 4, Palette.Yellow);

        var sentence = Shot.Film.SentenceAt(time);
        foreach (var touch in Shot.Touches.Where(touch => touch.Manner != Manner.Air))
        {
            var left = TimeLine + (float)(touch.Time - time) * Speed;
            // Half a second at speed 180 is 90 pixels, less the gap 85, so that repeated notes
            // stay apart. Very short touches still get 18.
            var span = new SKRect(left, Place.Top + 14, left + Math.Max(18, (float)touch.Length * Speed - Gap),
                Place.Bottom - 14);
            if (span.Right < Place.Left || span.Left > Place.Right || Shot.Film.SentenceAt(touch.Time) != sentence)
                continue;
            var opacity = time >= touch.End ? 0.45 : 1;
            // This test comes before the others, so strums are boxes even where beats are counted
            // or lanes are shown.
            if (touch.IsStrum || touch.Stops.Length == 0)
            {
                DrawBox(easel, touch, span, opacity);
            }
            else if (CountsBeats)
            {
                var block = span with { Top = Place.MidY - Place.Height / 4, Bottom = Place.MidY + Place.Height / 4 };
                easel.Box(block, Math.Min(block.Height, block.Width) / 2, Palette.Sky.Faded(opacity));
                NoteSign.Draw(easel, block.MidX, block.MidY, block.Height * 0.76f, HalfBeats(touch), Palette.Ink);
            }
            else if (HasLanes)
            {
                foreach (var stop in touch.Stops)
                    DrawBlock(easel, touch, stop, span, opacity);
            }
            else
            {
                DrawNamed(easel, touch, span, opacity);
            }
        }
        // The string numbers come last, to stay readable over blocks that run out on the left.
        for (var number = 1; HasLanes && number <= Shot.Film.Strings?.Open.Length; number++)
        {
            easel.Disc(Place.Left + 20, LaneY(number), BlockHeight / 2 - 1, Palette.White);
            easel.Text($"{number}", Place.Left + 20, LaneY(number), BlockHeight * 0.75f, Palette.Ink);
        }
    }

    void DrawRests(Easel easel, double time)
    {
        const double tolerance = 0.01;
        // A beat is a rest when no touch covers it. The tolerance lets a touch that starts a hair
        // late count, and one that ends on the beat not count.
        foreach (var beat in Shot.Beats.Where(beat =>
            !Shot.Touches.Exists(touch => touch.Time < beat.Time + tolerance && beat.Time < touch.End - tolerance)))
        {
            // The rest stands in the middle of its beat, half a beat after it starts.
            var x = TimeLine + (float)(beat.Time + Shot.BeatSeconds / 2 - time) * Speed;
            NoteSign.DrawRest(easel, x, Place.MidY, Place.Height * 0.38f, Palette.White);
        }
    }

    void DrawNamed(Easel easel, Touch touch, SKRect span, double opacity)
    {
        // The highest string number comes first, which puts the thick string on top.
        var stops = touch.Stops.OrderByDescending(stop => stop.String).ToList();
        // Several stops share what is left between the two name rows: a span of 252 with three
        // stops gives (252 - 72) / 3 = 60 each.
        var height = stops.Count == 1 ? 64 : (span.Height - 2 * NameHeight) / stops.Count;
        var top = span.Top + NameHeight + (stops.Count == 1 ? 8 : 0);
        foreach (var (row, stop) in stops.Index())
        {
            var block = span with { Top = top + row * height + 1, Bottom = top + (row + 1) * height - 1 };
            easel.Box(block, Math.Min(block.Height, block.Width) / 2, Palette.Finger(stop.Finger).Faded(opacity));
            easel.Text($"{stop.Fret}", span.Left + Math.Min(span.Width / 2, height * 0.7f), block.MidY, height * 0.7f, InkOn(stop));
            // Only the outer rows name their string, the first above its block and the last below;
            // a single stop is named above.
            if (row > 0 && row < stops.Count - 1)
                continue;
            var (x, y) = (span.Left + 20, row == 0 ? block.Top - 20 : block.Bottom + 20);
            easel.Disc(x, y, 17, Palette.White.Faded(opacity));
            easel.Text($"{stop.String}", x, y, 25, Palette.Ink);
        }
        if (!IsMutedOn(touch))
            DrawSign(easel, touch, span.Left + (touch.Has(Marks.PalmMute) ? 80 : 66), top - 20, 36, Palette.White, opacity);
    }

    /// <summary>Whether the palm has lain on the strings since the touch before: the sign stands at the first one only.</summary>
    bool IsMutedOn(Touch touch) =>
        touch.Has(Marks.PalmMute) && Shot.Touches.LastOrDefault(each => each.Time < touch.Time)?.Has(Marks.PalmMute) == true;

    /// <summary>Draws the sign that a song has for this touch; false when there is none.</summary>
    static bool DrawSign(Easel easel, Touch touch, float x, float y, float height, SKColor ink, double opacity)
    {
        // When nothing matches, Find returns a default tuple whose text is null, and the next
        // branch is tried.
        if (Array.Find(Drawings, each => touch.Has(each.Marks)).Picture is { } picture)
            easel.Picture(picture, x, y, height, opacity);
        else if (Array.Find(Letters, each => touch.Has(each.Marks)).Text is { } letters)
            easel.Text(letters, x, y, height, ink.Faded(opacity));
        else
            return false;
        return true;
    }

    static SKColor InkOn(Stop stop) => stop.Finger == 2 ? Palette.White : Palette.Ink;

    /// <summary>
    /// A touch of one beat gives 2 and one of a beat and a half gives 3.
    /// </summary>
    int HalfBeats(Touch touch) => (int)Math.Round(2 * touch.Length / Shot.BeatSeconds);

    float LaneY(int number) => Spread(number - 1, Strings.Open.Length);

    /// <summary>
    /// Index 0 lies at the top and the last at the bottom; a single row goes to the middle, which
    /// also avoids dividing by zero.
    /// </summary>
    float Spread(int index, int count) =>
        float.Lerp(Place.Top + Margin, Place.Bottom - Margin, count > 1 ? index / (count - 1f) : 0.5f);

    void DrawBlock(Easel easel, Touch touch, Stop stop, SKRect span, double opacity)
    {
        // String 0 marks a key, whose row comes from its pitch. Its text is the finger or, when
        // that is 0, the note's name.
        var isKey = stop.String == 0;
        var y = isKey ? Spread(Array.IndexOf(Keys, stop.Pitch), Keys.Length) : LaneY(stop.String);
        var height = BlockHeight;
        easel.Box(span with { Top = y - height / 2, Bottom = y + height / 2 }, height / 2,
            Palette.Finger(stop.Finger).Faded(opacity));
        var text = !isKey ? $"{stop.Fret}" : stop.Finger > 0 ? $"{stop.Finger}" : KeysActor.NameOf(stop.Pitch);
        easel.Text(text, span.Left + Math.Min(span.Width / 2, height * 0.65f), y, height * 0.72f, InkOn(stop));
        // Near the top edge the sign goes below the block, where there is room; elsewhere it goes
        // above.
        DrawSign(easel, touch, span.Left, y + (y < Place.Top + 2 * height ? height : -height), height, Palette.White, opacity);
    }

    static void DrawBox(Easel easel, Touch touch, SKRect span, double opacity)
    {
        var isKnock = touch.Has(Marks.Knock);
        easel.Box(span, 14, (isKnock ? Palette.Finger(touch.Has(Marks.ThumbKnock) ? 1 : 2) : touch.Has(Marks.Chop) ? Palette.Edge : Palette.Sky).Faded(opacity));
        var x = span.Left + Math.Min(span.Width / 2, 34);
        // The thumb mark lies below the middle for a thumb knock and above it for other knocks,
        // clear of the sign that DrawSign puts there.
        if (isKnock)
            easel.Picture("mark-thumb", x, span.MidY + (touch.Has(Marks.ThumbKnock) ? 42 : -42), 38, opacity);
        // A sign takes the place of both the arrow and the chord name. Knocks end here, since
        // Drawings has a picture for them.
        if (DrawSign(easel, touch, x, span.MidY, 44, Palette.Ink, opacity))
            return;
        var length = Math.Min(span.Height * 0.34f, span.Width * 1.1f);
        var y = span.MidY + span.Height * 0.16f;
        if (touch.Has(Marks.Roll))
        {
            // 25 points trace a wave about x that reaches two thirds of the length above and below
            // y.
            easel.Lines([.. Enumerable.Range(-12, 25)
                .Select(step => new SKPoint(x + 7 * MathF.Sin(step), y + step * length / 18))], 5, Palette.Ink);
        }
        else
        {
            // The sign of the length gives the direction: negative points up.
            easel.Arrow(x, y, touch.Has(Marks.Up) ? -length : length, Palette.Ink);
        }
        if (span.Width > 40)
            easel.Text(touch.Shape?.Chord.Name ?? "", x, span.Top + 22, 24, Palette.Ink);
    }
}
