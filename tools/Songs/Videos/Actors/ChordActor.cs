using SkiaSharp;

namespace Vesk.Songs;

/// <summary>A chord diagram: of the chord given, or of the one that is held. Its dots fall into place.</summary>
/// <param name="compared">Dots that this shape has too will glow.</param>
public sealed class ChordActor(Entrance entrance, ChordShape? given, ChordShape? compared)
    : Actor(entrance, SKRect.Create(1060, 444, 180, 160))
{
    const float Side = 400;
    const float Top = 132;
    const float FretHeight = 60;

    protected override void Draw(Easel easel, double time)
    {
        var held = Shot.Touches.FindLast(touch => touch.Shape != null && touch.Time <= time + 0.2)?.Shape;
        if ((given ?? held ?? Shot.Touches.Find(touch => touch.Shape != null)?.Shape) is not { } shape)
            return;
        easel.Card(Place, Palette.White, Palette.Edge);
        if (given != null && given == held)
            easel.Outline(Place, 26, 10, Palette.Yellow);
        easel.Canvas.Translate(Place.MidX, Place.Top);
        easel.Canvas.Scale(Place.Height / Side);

        easel.Text(shape.Chord.Name, 0, 42, 66, Palette.Ink);
        var count = Strings.Open.Length;
        for (var fret = 0; fret <= ChordShape.DiagramFrets; fret++)
        {
            easel.Line(new(X(count), Top + fret * FretHeight), new(X(1), Top + fret * FretHeight), fret == 0
                ? 12
                : 4, Palette.Ink);
        }
        for (var number = 1; number <= count; number++)
        {
            if (Shot.IsLit(number, time))
                easel.Line(new(X(number), Top), new(X(number), Top + ChordShape.DiagramFrets * FretHeight), 22, Palette.Yellow);
            easel.Line(new(X(number), Top), new(X(number), Top + ChordShape.DiagramFrets * FretHeight), 4, Palette.Ink);
            if (shape.On(number) is [])
                easel.Text("×", X(number), Top - 32, 42, Palette.Red);
            else if (shape.On(number) is [{ Fret: 0 }])
                easel.Ring(X(number), Top - 30, 13, 5, Palette.Ink);
        }
        foreach (var stop in shape.Stops.Where(stop => stop.Fret > 0))
            DrawDot(easel, shape, stop, time);
    }

    float X(int number) => 135 - 270f * (number - 1) / (Strings.Open.Length - 1);

    void DrawDot(Easel easel, ChordShape shape, Stop stop, double time)
    {
        var fallen = Motion.Ease((time - Start) / 0.4 - stop.Finger);
        if (fallen == 0)
            return;
        var (x, y) = (X(stop.String), Top + (stop.Fret - shape.FirstFret + 0.5f) * FretHeight - 70 * (1 - fallen));
        if (compared?.Stops.Contains(stop) == true)
            easel.Ring(x, y, 33, 10, Palette.Yellow.Faded(Shimmer(time)));
        easel.Disc(x, y, 25, Palette.Finger(stop.Finger));
        easel.Text($"{stop.Finger}", x, y, 34, stop.Finger == 2 ? Palette.White : Palette.Ink);
    }
}
