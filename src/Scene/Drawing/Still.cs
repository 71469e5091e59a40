using System.Numerics;
using SkiaSharp;

namespace Vesk.Scene;

/// <summary>
/// Goes on showing an object as it was, also when that has changed or gone. Its own rectangle stands for the screen.
/// </summary>
public sealed class Still : Graphic
{
    SKPicture? picture;
    Vector2 pixels;

    public Still() => CatchesPointer = false;

    protected internal override bool IsInvisible => picture is null;

    /// <summary>Takes the object's picture, and the place of the screen.</summary>
    public void Take(Node node)
    {
        picture?.Dispose();
        picture = Stage.Shared<Renderer>().Snapshot(node);
        pixels = Stage.Screen.Size;
        Node.Size = Stage.Root.Size;
        Node.Position = Stage.Root.Position;
    }

    protected override void OnDestroy() => picture?.Dispose();

    protected internal override void Draw(Painter painter) => painter.Recording(picture!, pixels, Node.Rect);
}
