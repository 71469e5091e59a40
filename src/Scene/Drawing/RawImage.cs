using System.Numerics;

namespace Vesk.Scene;

public enum PictureFit
{
    Stretch,

    /// <summary>The whole picture shows, in its own shape.</summary>
    Contain,

    /// <summary>The picture keeps its shape and fills the rectangle; what is too much is cut off.</summary>
    Cover,
}

/// <summary>Shows a texture, or without one a box in its colour.</summary>
public class RawImage : Graphic
{
    static readonly Rect Whole = new(0, 0, 1, 1);

    public Texture? Texture { get; set; }

    /// <summary>The part that shows, in shares from the lower left; beyond 0 to 1 the texture repeats.</summary>
    public Rect UvRect { get; set; } = Whole;

    public PictureFit Fit { get; set; }

    public float Radius { get; set; }

    public void SetNativeSize()
    {
        if (Texture is not null)
            Resize(ShownSize(Texture));
    }

    protected internal override void Draw(Painter painter)
    {
        var rect = Node.Rect;
        var part = UvRect;
        if (Texture is not { } texture)
        {
            painter.Box(rect, ShownColor, Radius);
            return;
        }

        if (Fit == PictureFit.Contain)
            rect = Geometry.FitInside(rect, ShownSize(texture));
        else if (Fit == PictureFit.Cover)
            part = Geometry.FitInside(part, rect.Size / new Vector2(texture.Width, texture.Height));

        if (part == Whole && Radius <= 0)
            painter.Picture(texture, rect, ShownColor);
        else
            painter.Picture(texture, rect, part, ShownColor, Radius);
    }

    Vector2 ShownSize(Texture texture) => texture.Size * Vector2.Abs(UvRect.Size);
}
