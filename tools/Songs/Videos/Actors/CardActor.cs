using SkiaSharp;

namespace Vesk.Songs;

/// <summary>An empty card for a label or a picture to stand on.</summary>
public sealed class CardActor(Entrance entrance) : Actor(entrance, SKRect.Create(40, 24, 1200, 580))
{
    protected override void Draw(Easel easel, double time) => easel.Card(Place, Palette.White, Palette.Edge);
}
