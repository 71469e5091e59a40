namespace Vesk.App.Framework;

/// <summary>Moves the texture of the raw image on its object without end; speeds are in textures a second.</summary>
[Scriptable]
public sealed class ImageInfiniteScroll : Component
{
    public float xSpeed;
    public float ySpeed;

    RawImage? image;

    protected override void OnStart() => image = Node.Require<RawImage>();

    protected override void FixedUpdate()
    {
        if (image?.UvRect is { } part)
            image.UvRect = part with { X = (part.X + xSpeed * Clock.FixedStep) % 1, Y = (part.Y + ySpeed * Clock.FixedStep) % 1 };
    }
}
