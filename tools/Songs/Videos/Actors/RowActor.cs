/*
 * Draws the line's words as tiles and lights the one that the chosen clock has reached. Steps
 * turns beats, touches, tones or sung words into pairs of time and tile index; Draw keeps those up
 * to now and takes the last as the lit one. Tile gives the place of an index, both for DrawTile
 * and for the optional rider that hops from tile to tile.
 */
using SkiaSharp;

namespace Vesk.Songs;

/// <summary>Tiles that light up in turn with the music: counted beats, syllables, steps of a scale, bars of a form.</summary>
public sealed class RowActor(Entrance entrance) : Actor(entrance, entrance.Shot.Film.Strings == null
    ? KeysActor.Desk
    : SKRect.Inflate(BoardActor.DeskOf(entrance.Shot), 0, -12))
{
    /// <summary>What moves the light on.</summary>
    enum Clock { Touch, Beat, Half, Pitch, Tone, Word }

    string[] Words => Line.Words;

    /// <summary>
    /// Tile divides by this, so it must not be 0; by default all tiles stand in one row.
    /// </summary>
    int Columns => (int)Line.Setting("columns", Words.Length);

    float RiderHeight => (float)Line.Setting("riderHeight", 90);

    /// <summary>
    /// Needed for the Pitch clock and for a rise. The order must match the words, since one index
    /// is used for both.
    /// </summary>
    int[] Pitches => field ??= [.. List("notes").Select(Line.Pitch)];

    public override IEnumerable<string> Pictures => List("tile").Concat(List("rider"));

    protected override void Draw(Easel easel, double time)
    {
        // An index of -1 is a tone whose pitch is not among the notes; dropping it leaves the tile
        // before it lit.
        var steps = Steps().Where(step => step.Time >= Start && step.Time <= time && step.Index >= 0).ToList();
        // Before the first step, -1 matches no tile, and the age counts from Start.
        var (since, lit) = steps.LastOrDefault((Start, -1));
        for (var index = 0; index < Words.Length; index++)
            DrawTile(easel, index, NameOf(index, steps), index == lit && time - since < Line.Setting("stay", 3), time - since);
        if (List("rider") is not [var rider])
            return;

        var share = Motion.Ease((time - since) / 0.2);
        // With fewer than two steps the rider comes from the first tile.
        var from = Tile(steps is [.., var before, _] ? before.Index : 0);
        var to = Tile(Math.Max(0, lit));
        var foot = Motion.Between(new(from.MidX, from.Top), new(to.MidX, to.Top), share);
        // The hop takes 0.2 seconds and is 24 pixels high halfway; both ends are on the tiles' top
        // edges.
        easel.Picture(rider, foot.X, foot.Y - RiderHeight / 2 - 24 * MathF.Sin(share * MathF.PI), RiderHeight);
    }

    IEnumerable<(double Time, int Index)> Steps() => Option<Clock>("by") switch
    {
        Clock.Beat => Counted(Shot.Beats.Select(beat => beat.Time)),
        Clock.Half => Counted(Shot.Beats.SelectMany(beat => new[] { beat.Time, beat.Time + Shot.BeatSeconds / 2 })),
        Clock.Tone => Counted(Shot.Tones.Select(tone => tone.Time)),
        Clock.Word => Counted(Shot.Sung.Select(word => word.Time)),
        Clock.Pitch => Shot.Tones.Select(tone => (tone.Time, Array.IndexOf(Pitches, tone.Stop.Pitch))),
        _ => Counted(Shot.Touches.Where(touch => touch.Manner != Manner.Air).Select(touch => touch.Time)),
    };

    /// <summary>
    /// Times before Start go first, so that groups are counted from Start. With "every" 2 and four
    /// words, the 1st, 3rd, 5th, 7th and 9th times light tiles 0, 1, 2, 3 and 0.
    /// </summary>
    IEnumerable<(double, int)> Counted(IEnumerable<double> times) => times.Where(time => time >= Start)
        .Chunk((int)Line.Setting("every", 1)).Select((chunk, count) => (chunk[0], count % Words.Length));

    /// <summary>A tile with two names, like F♯/G♭, has the second one from when it is reached from its right.</summary>
    string NameOf(int index, List<(double Time, int Index)> steps) => Words[index].Split('/') is [var rising, var falling]
        ? steps.FindLastIndex(step => step.Index == index) is > 0 and var last && steps[last - 1].Index > index ? falling : rising
        : Words[index];

    /// <summary>With a rise, the tiles stand like stairs, each as high as its note.</summary>
    SKRect Tile(int index)
    {
        // With 4 columns, index 5 is row 1, column 1.
        var (row, column) = Math.DivRem(index, Columns);
        var rise = (float)Line.Setting("rise", 0);
        var width = Place.Width / Columns;
        var height = Place.Height / MathF.Ceiling((float)Words.Length / Columns);
        var cell = SKRect.Create(Place.Left + column * width, Place.Top + row * height, width, height);
        // Only the top edge moves, so the tiles keep a common foot. At a rise of 8, a note 12
        // below the last one has its top 96 pixels lower.
        if (rise > 0)
            cell.Top += rise * (Pitches[^1] - Pitches[index]);
        // With several rows, each tile gives up this height so that a rider fits between rows.
        if (Columns < Words.Length)
            cell.Top += RiderHeight;
        cell.Inflate(-8, -8);
        return cell;
    }

    void DrawTile(Easel easel, int index, string name, bool isLit, double age)
    {
        var tile = Tile(index);
        using var kept = easel.Keep();
        // A tile lights up 8% larger and settles within 0.3 seconds. Keep confines the scale to
        // this tile.
        var scale = (isLit ? 1.08f - 0.08f * Motion.Ease(age / 0.3) : 1) * (index > 0 ? (float)Line.Setting("others", 1) : 1);
        easel.Canvas.Scale(scale, scale, tile.MidX, tile.MidY);
        var size = Math.Min(Math.Min(tile.Height, tile.Width) * 0.56f, 84);
        if (List("tile") is [var picture])
        {
            if (isLit)
                easel.Disc(tile.MidX, tile.MidY, tile.Height * 0.58f, Palette.Yellow.Faded(0.55));
            easel.Picture(picture, tile.MidX, tile.MidY, tile.Height, isLit ? 1 : 0.6);
            return;
        }
        easel.Card(tile, isLit ? Palette.Yellow : Palette.White, isLit ? Palette.YellowEdge : Palette.Edge);
        if (name is "↓" or "↑")
        {
            easel.Arrow(tile.MidX, tile.MidY, name == "↓" ? size : -size, Palette.Ink);
        }
        else
        {
            // Long names shrink to 80% of the tile: 160 pixels of text on a tile of 100 are
            // halved.
            easel.Text(name, tile.MidX, tile.MidY, size * Math.Min(1, 0.8f * tile.Width / easel.WidthOf(name, size)), Palette.Ink);
        }
    }
}
