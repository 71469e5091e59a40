namespace Vesk.Songs;

/// <summary>
/// What the keyboard's screens read: the notes in seconds, pictures of the staff, and where each note stands in them.
/// </summary>
public static class KeyboardFiles
{
    const float Margin = 40;
    const float BarPadding = 34;
    const float SmallestAdvance = 46;
    const float AdvancePerQuarter = 36;
    const float CursorWidth = 56;

    /// <summary>A last line that is less full than this keeps its natural spacing.</summary>
    const float FullEnough = 0.6f;

    public static IEnumerable<(string Name, byte[] Content)> Of(Song song)
    {
        var lines = LayOut(song);
        return
        [
            ("midi.json", Json.Bytes(Notes(song))),
            ("shape.json", Json.Bytes(Places(lines, StaffPainter.ScaleOf(song)))),
            .. lines.Select((line, page) => ($"staff-{page}.png", StaffPainter.Paint(song, line))),
        ];
    }

    static object Notes(Song song) => new
    {
        bpm = song.Tune.Tempo,
        beats = song.Tune.Beats,
        beatType = song.Tune.BeatType,
        length = Math.Round(song.Tune.Seconds, 3),
        chords = song.Strokes.Select(stroke => new
        {
            t = Math.Round(song.Tune.SecondsAt(stroke.Start), 3),
            d = Math.Round(song.Tune.SecondsAt(stroke.Length), 3),
            bar = stroke.Start / song.Tune.Bar + 1,
            midi = stroke.Stops.Select(stop => stop.Pitch),
            finger = stroke.Stops.Select(stop => stop.Finger),
            hand = stroke.Stops.Select(stop => stop.IsLeftHand ? "L" : "R"),
        }),
    };

    static object Places(List<StaffBar[]> lines, float scale) => new
    {
        pages = lines.Select(_ => new { w = StaffPainter.Width, h = StaffPainter.Height }),
        chords = lines.SelectMany((line, page) => line.SelectMany(bar => bar.Signs)
            .Where(placed => placed.Sign is { Stroke: not null, EndsTie: false })
            .Select(placed => new { page, x = (int)(placed.X * scale - CursorWidth / 2), w = CursorWidth })),
        bars = lines.SelectMany((line, page) =>
            line.Select(bar => new { page, x = (int)(bar.Left * scale), w = (int)(bar.Right * scale) - (int)(bar.Left * scale) })),
    };

    static List<StaffBar[]> LayOut(Song song)
    {
        var left = StaffPainter.MusicStart(song.Tune);
        var room = StaffPainter.Width / StaffPainter.ScaleOf(song) - Margin - left;
        List<List<Sign[]>> lines = [[]];
        foreach (var bar in Engraver.Bars(song.Tune, song.Strokes))
        {
            if (lines[^1].Count > 0 && lines[^1].Sum(WidthOf) + WidthOf(bar) > room)
                lines.Add([]);
            lines[^1].Add(bar);
        }
        return lines.ConvertAll(line =>
        {
            var fullness = line.Sum(WidthOf) / room;
            return Place(line, left, stretch: line == lines[^1] && fullness < FullEnough ? 1.2f : 1 / fullness);
        });
    }

    static StaffBar[] Place(List<Sign[]> line, float x, float stretch)
    {
        var bars = new List<StaffBar>();
        foreach (var bar in line)
        {
            var left = x;
            var signs = new List<(Sign, float)>();
            x += BarPadding * stretch;
            foreach (var sign in bar)
            {
                signs.Add((sign, x + BarPadding / 3));
                x += Advance(sign) * stretch;
            }
            bars.Add(new StaffBar(left, x, [.. signs]));
        }
        return [.. bars];
    }

    static float WidthOf(Sign[] bar) => BarPadding + bar.Sum(Advance);

    static float Advance(Sign sign) => SmallestAdvance + AdvancePerQuarter * sign.Length / Ticks.Quarter;
}
