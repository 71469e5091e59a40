using SkiaSharp;

namespace Vesk.Songs;

/// <summary>Draws the hand that holds each chord of the trainer, seen like the diagram beside it: string 1 on top.</summary>
public sealed class GripPictures(Workspace workspace)
{
    /// <summary>Raise this when the same shape is to look different.</summary>
    const int Version = 5;

    const float Width = 396;
    const float Height = 500;
    const float Density = 1.44f;
    const int FretsInView = 3;
    const float Nut = 44;
    const float FretWidth = 100;
    const float NeckTop = 268;
    const float NeckHeight = 176;
    const float BehindWire = 30;
    const float Crowding = 34;
    const float KnuckleSpacing = 50;

    static readonly SKColor Ground = 0xFFFFEFD2;
    static readonly SKColor Wood = 0xFF7A4530;
    static readonly SKColor Metal = 0xFFC9A26E;
    static readonly Hand Fretting = new(Side: 1, Reach: 1, Size: 0.87f) { HidesThumb = true };

    public List<Action> Jobs() =>
    [
        .. from instrument in StringInstrument.All
           let tables = new ChordTables(new SongSources(workspace).Chords(instrument))
           from chord in tables.TrainerChords
           select (Action)(() => Build(tables.TrainerFile("img", chord.Name) + ".png", chord.Shape, instrument.Open.Length)),
    ];

    void Build(string file, ChordShape shape, int strings)
    {
        const string name = "grip.png";

        var cached = workspace.Cache.Folder("grips", [Version, strings, .. shape.Stops], folder =>
        {
            using var easel = new Easel(workspace);
            easel.Canvas.Clear(Ground);
            easel.Canvas.Scale(Density);
            Draw(easel, [.. shape.Stops.Where(stop => stop.Finger > 0)], strings);
            using var frame = SKImage.FromBitmap(easel.Frame);
            using var picture = frame.Subset(SKRectI.Create((int)(Width * Density), (int)(Height * Density)));
            using var png = picture.Encode();
            File.WriteAllBytes(Path.Combine(folder, name), png.ToArray());
        });
        BuildCache.Copy(Path.Combine(cached, name), Path.Combine(workspace.Media, file));
    }

    static void Draw(Easel easel, Stop[] held, int strings)
    {
        var nut = Nut - FretWidth * Math.Max(0, held.Select(stop => stop.Fret).DefaultIfEmpty().Max() - FretsInView);
        DrawNeck(easel, nut, strings);

        var tips = held.GroupBy(stop => stop.Finger).Select(finger => finger.MaxBy(stop => stop.String))
            .ToDictionary(stop => stop.Finger, stop => TipOn(stop, held, nut, strings));
        var barred = Array.FindAll(held, stop => stop.Finger == 1) is [_, .., var thinnest] ? thinnest.String : 0;

        // A barring finger lies straight, so it alone decides where the hand is.
        var palmX = tips.Where(tip => barred == 0 || tip.Key == 1).Select(tip => tip.Value.X + (2.5f - tip.Key) * KnuckleSpacing)
            .DefaultIfEmpty(Width / 2).Average();
        var pose = Fretting.Pose(new(Math.Min(palmX, Width - 110), NeckTop - 92), 0.12f);
        foreach (var (finger, tip) in tips)
            pose[finger] = tip;
        Fretting.Draw(easel, pose, finger => tips.ContainsKey(finger) ? (Palette.Finger(finger), $"{finger}") : null);
        if (barred > 0)
            easel.Line(new(tips[1].X, RowOf(barred, strings)), tips[1] - new SKPoint(0, 28), 26, Palette.Finger(1));
    }

    static SKPoint TipOn(Stop stop, Stop[] held, float nut, int strings)
    {
        // Fingers that share a fret stand one behind the other.
        var ahead = held.Where(other => other.Fret == stop.Fret && other.Finger > stop.Finger).DistinctBy(other => other.Finger);
        return new SKPoint(nut + stop.Fret * FretWidth - BehindWire - Crowding * ahead.Count(), RowOf(stop.String, strings));
    }

    static float RowOf(int number, int strings) => NeckTop + NeckHeight * (number - 0.5f) / strings;

    static void DrawNeck(Easel easel, float nut, int strings)
    {
        easel.Box(SKRect.Create(0, NeckTop, Width, NeckHeight), 0, Wood);
        easel.Box(SKRect.Create(nut - 12, NeckTop - 4, 12, NeckHeight + 8), 4, Palette.White);
        for (var fret = 1; nut + fret * FretWidth < Width; fret++)
        {
            easel.Box(SKRect.Create(nut + fret * FretWidth - 3, NeckTop, 6, NeckHeight), 0, Metal);
            easel.Text($"{fret}", nut + (fret - 0.5f) * FretWidth, NeckTop + NeckHeight + 27, 28, Palette.Ink);
        }
        for (var number = 1; number <= strings; number++)
            easel.Line(new(0, RowOf(number, strings)), new(Width, RowOf(number, strings)), 2 + number * 0.6f, Palette.Paper);
    }
}
