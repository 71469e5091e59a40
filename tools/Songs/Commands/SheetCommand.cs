/*
 * Draws eight moments of each chosen film into a row of one picture and writes it as a PNG, with
 * the length of each film on the console. Run reads a film, DrawFrame paints it and its cues on
 * the shared easel at full size, and the result is shrunk onto the sheet. Choose also picks the
 * videos for BuildCommand.
 */
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Vesk.Songs;

/// <summary>Draws frames of videos side by side, a row a video, so that a script can be judged without encoding it.</summary>
public static partial class SheetCommand
{
    const int Columns = 8;
    const int Shrink = 4;

    public static int Run(Workspace workspace, string file, string[] names)
    {
        var videos = Choose(workspace, names);
        var builder = new VideoBuilder(workspace, new Synth());
        var width = Film.Width / Shrink;
        var height = Film.Height / Shrink;
        using var sheet = SKSurface.Create(new SKImageInfo(Columns * width, videos.Count * height));
        using var easel = new Easel(workspace);
        foreach (var (row, video) in videos.Index())
        {
            var film = builder.Read(video);
            Console.WriteLine($"{video.Name}: {film.Seconds:0} s");
            for (var column = 0; column < Columns; column++)
            {
                // The moments are spread evenly inside the film, without its two ends: one of 90 s
                // is drawn at 10, 20 and so on to 80 s.
                DrawFrame(easel, film, film.Seconds * (column + 1) / (Columns + 1));
                using var frame = SKImage.FromBitmap(easel.Frame);
                // The easel is painted over for the next frame, so this one must reach the sheet
                // first. The 2 pixels taken off leave a gap between the frames.
                sheet.Canvas.DrawImage(frame, SKRect.Create(column * width, row * height, width - 2, height - 2),
                    new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            }
        }
        using var picture = sheet.Snapshot();
        using var png = picture.Encode();
        File.WriteAllBytes(file, png.ToArray());
        return 0;
    }

    /// <summary>The videos named, like "pluck-guitar", or all that the worlds ask for.</summary>
    public static List<WantedVideo> Choose(Workspace workspace, string[] names)
    {
        var all = WantedVideos.In(workspace);
        // Keeps the order of the names, which is the order of the rows; the first unknown name
        // stops the command.
        return names.Length == 0
            ? all
            : [.. names.Select(name => all.Find(video => video.Name == name)
                ?? throw new ContentException($"no world has the video {name}"))];
    }

    static void DrawFrame(Easel easel, Film film, double time)
    {
        film.Draw(easel, time);
        // The end is exclusive, so of two cues that meet at 5 s only the second is drawn at 5 s.
        foreach (var cue in film.Cues.Where(cue => cue.From <= time && time < cue.To))
        {
            // Shares of the film's width, height and height again. A cue without a place goes to
            // the middle near the lower edge, and gets a box, which must be drawn before the text
            // to lie behind it.
            var place = cue.Place ?? new CuePlace(0.5, 0.918, 0.05);
            var x = (float)place.X * Film.Width;
            var y = (float)place.Y * Film.Height;
            var size = (float)place.Size * Film.Height;
            if (cue.Place == null)
                easel.Box(Easel.Around(x, y, easel.WidthOf(cue.Simplified, size) + 96, 96), 48, Palette.Night.Faded(0.86));
            easel.Text(Markup().Replace(cue.Simplified, ""), x, y, size,
                cue.Place == null || film.Song != null ? Palette.White : Palette.Ink);
        }
    }

    /// <summary>Colours what has been sung.</summary>
    [GeneratedRegex("<[^>]+>")]
    private static partial Regex Markup();
}
