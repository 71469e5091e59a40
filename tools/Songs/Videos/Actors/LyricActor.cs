/*
 * Shows one line of lyrics centred in a strip, each word turning yellow when its time comes.
 */
using SkiaSharp;

namespace Vesk.Songs;

/// <summary>The line of a show's song that is being sung, or its title while none is.</summary>
public sealed class LyricActor(Entrance entrance) : Actor(entrance, SKRect.Create(0, 470, Film.Width, 64))
{
    const float Size = 40;
    const double Ahead = 0.5;

    protected override void Draw(Easel easel, double time)
    {
        if (Shot.Film.Song is not { Time: var start, Song.Tune: var tune })
            return;
        var sung = time - start;
        // The last line begun by now plus half a second wins, so a line appears in white before it
        // is sung and stays until the next. The title stands only before the first. Each line
        // needs a word.
        if (tune.Lyrics.LastOrDefault(words => tune.SecondsAt(words[0].Start) <= sung + Ahead) is not { } line)
        {
            easel.Text(tune.Title, Place.MidX, Place.MidY, Size, Palette.White);
            return;
        }
        var x = Place.MidX - line.Sum(word => easel.WidthOf(word.Text, Size)) / 2;
        foreach (var word in line)
        {
            var width = easel.WidthOf(word.Text, Size);
            easel.Text(word.Text, x + width / 2, Place.MidY, Size, tune.SecondsAt(word.Start) <= sung
                ? Palette.Yellow
                : Palette.White);
            x += width;
        }
    }
}
