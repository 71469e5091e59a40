using SkiaSharp;

namespace Vesk.App.Practice;

/// <summary>Rays from the middle of its object to beyond any screen's edge.</summary>
public sealed class Sunburst : Graphic
{
    const int Rays = 12;
    const float Reach = 3000;

    SKPath? path;

    public Sunburst() => CatchesPointer = false;

    protected override void Draw(Painter painter) => painter.Path(path ??= Trace(), Color);

    static SKPath Trace()
    {
        using var rays = new SKPathBuilder();
        for (var ray = 0; ray < Rays; ray++)
            rays.AddPoly([default, Tip(ray), Tip(ray + 0.5f)]);
        return rays.Detach();
    }

    static SKPoint Tip(float ray)
    {
        var (sin, cos) = MathF.SinCos(MathF.Tau * ray / Rays);
        return new(cos * Reach, sin * Reach);
    }
}
