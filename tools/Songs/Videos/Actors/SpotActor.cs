/*
 * Frames its place with a shimmering fill and two outlines.
 */
using SkiaSharp;

namespace Vesk.Songs;

/// <summary>A shining frame around what is being talked about.</summary>
public sealed class SpotActor(Entrance entrance) : Actor(entrance, SKRect.Empty)
{
    protected override void Draw(Easel easel, double time)
    {
        // A square place gets a circle; others get rounded corners.
        var radius = Place.Width == Place.Height ? Place.Width / 2 : 40;
        easel.Box(Place, radius, Palette.White.Faded(0.2 * Shimmer(time)));
        // The wider dark line leaves a three-pixel rim around the yellow.
        easel.Outline(Place, radius, 14, Palette.Ink.Faded(0.35));
        easel.Outline(Place, radius, 8, Palette.Yellow);
    }
}
