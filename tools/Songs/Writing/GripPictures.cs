using SkiaSharp;

namespace Vesk.Songs;

/// <summary>Draws a learner's left hand for each chord of the trainer: the fingers that hold it have their colours.</summary>
public sealed class GripPictures(Workspace workspace)
{
    const float Width = 396;
    const float Height = 500;
    const float Density = 1.44f;
    const float HandHeight = 400;

    static readonly SKColor Ground = 0xFFFFEFD2;
    static readonly SKColor Halo = 0xFFFFF9EC;
    static readonly SKColor Nail = 0xFFFDE3CC;

    /// <summary>Where the nails lie in the picture of the hand, from the forefinger on, and how its fingers are turned.</summary>
    static readonly (SKPoint Nail, SKPoint Root, float Turn)[] Fingers =
    [
        (new(130, 75), new(130, 300), -9), (new(190, 45), new(190, 300), -2), (new(250, 69), new(250, 300), 4),
        (new(306, 127), new(306, 300), 10),
    ];

    /// <summary>Chords that the same fingers hold have the same picture.</summary>
    public List<Action> Jobs() =>
    [
        .. from instrument in StringInstrument.All
           let tables = new ChordTables(new SongSources(workspace).Chords(instrument))
           from chord in tables.TrainerChords
           let fingers = chord.Shape.Stops.Select(stop => stop.Finger).Where(finger => finger > 0).ToHashSet()
           group tables.TrainerFile("img", chord.Name) + ".png" by string.Concat(fingers.Order()) into grip
           select (Action)(() => Build([.. grip], grip.Key)),
    ];

    void Build(string[] files, string fingers)
    {
        using var easel = new Easel(workspace);
        easel.Canvas.Clear(Ground);
        easel.Canvas.Scale(Density);
        Draw(easel, fingers);
        using var frame = SKImage.FromBitmap(easel.Frame);
        using var picture = frame.Subset(SKRectI.Create((int)(Width * Density), (int)(Height * Density)));
        using var png = picture.Encode();
        Array.ForEach(files, file => Output.Write(Path.Combine(workspace.Media, file), png.ToArray()));
    }

    static void Draw(Easel easel, string fingers)
    {
        easel.Disc(Width / 2, Height / 2 + 10, 170, Halo);
        easel.Picture("hand-left", Width / 2, Height / 2, HandHeight);
        foreach (var (index, (nail, root, turn)) in Fingers.Index())
        {
            if (fingers.Contains($"{index + 1}"))
                continue;
            using var _ = easel.Keep();
            easel.Canvas.Translate(Width / 2, Height / 2);
            easel.Canvas.Scale(HandHeight / 470);
            easel.Canvas.Translate(-208, -227);
            easel.Canvas.RotateDegrees(turn, root.X, root.Y);
            easel.Box(Easel.Around(nail.X, nail.Y, 43, 51), 21, Nail);
            easel.Text($"{index + 1}", nail.X, nail.Y, 36, Palette.Ink);
        }
    }
}
