/*
 * Draws equal wedges around its own origin; the path is traced at the first draw and kept, so rays
 * must be set before that.
 */
using SkiaSharp;

namespace Vesk.App.Practice;

/// <summary>Rays from the middle of its object to beyond any screen's edge.</summary>
public sealed class Sunburst : Graphic
{
    const float Reach = 3000;

    public int rays = 12;

    SKPath? path;

    public Sunburst() => CatchesPointer = false;

    protected override void Draw(Painter painter) => painter.Path(path ??= Trace(), Color);

    SKPath Trace()
    {
        using var outline = new SKPathBuilder();
        // Each ray fills half its step: 12 rays give steps of 30 degrees, 15 painted and 15 open.
        for (var ray = 0; ray < rays; ray++)
            outline.AddPoly([default, Tip(ray), Tip(ray + 0.5f)]);
        return outline.Detach();
    }

    SKPoint Tip(float ray)
    {
        var (sin, cos) = MathF.SinCos(MathF.Tau * ray / rays);
        return new(cos * Reach, sin * Reach);
    }
}
