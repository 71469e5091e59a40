using System.Numerics;
using SkiaSharp;

namespace Vesk.Scene;

public enum ImageType
{
    /// <summary>Sliced when there is a border, else simple.</summary>
    Auto,
    Simple,
    Sliced,
    Tiled,

    /// <summary>As Auto, but only the share given by the fill amount shows.</summary>
    Filled,
}

public enum FillMethod { Horizontal, Vertical, Radial }

public enum FillOrigin { Left, Right, Top, Bottom }

/// <summary>Shows a sprite, or without one a box in its colour.</summary>
public class Image : Graphic, ILayoutElement
{
    SKPath? wedge;
    (Rect, float, FillOrigin, bool) wedgeShape;

    public Sprite? Sprite { get; set; }

    public ImageType Type { get; set; }

    /// <summary>A nine-slice border that holds in place of the sprite's own.</summary>
    public Insets? Slice { get; set; }

    /// <summary>Whether a sprite that is not sliced or tiled keeps its shape, in the middle of the rectangle.</summary>
    public bool KeepAspect { get; set; }

    public FillMethod FillMethod { get; set; }

    public FillOrigin FillOrigin { get; set; }

    public bool FillClockwise { get; set; } = true;

    public float FillAmount { get; set => field = float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 1); } = 1;

    /// <summary>Rounds the corners of the box or of a plain sprite; a large value makes a pill or a disc.</summary>
    public float Radius { get; set; }

    /// <summary>The width of a line along the inside of the box.</summary>
    public float OutlineWidth { get; set; }

    public Color OutlineColor { get; set; } = Color.Black;

    /// <summary>The height of the box's lower edge, which lies inside the rectangle.</summary>
    public float Edge { get; set; }

    public Color EdgeColor { get; set; } = Color.Black;

    public float PreferredWidth => PreferredSize.X;

    public float PreferredHeight => PreferredSize.Y;

    /// <summary>Shown in place of the sprite while a control is in a state that asks for it.</summary>
    internal Sprite? StateSprite { get; set; }

    /// <summary>How far a pressed control pushes the box's face down onto its edge.</summary>
    internal float StateSink { get; set; }

    Insets Border => Type is ImageType.Simple or ImageType.Tiled ? default : Slice ?? (StateSprite ?? Sprite)?.Border ?? default;

    Vector2 PreferredSize => Border == default ? Sprite?.Size ?? default : new Vector2(Border.Horizontal, Border.Vertical);

    public void SetNativeSize()
    {
        if (Sprite is not null)
            Resize(Sprite.Size);
    }

    protected internal override bool IsInvisible => base.IsInvisible && (Sprite is not null || (OutlineWidth <= 0 && Edge <= 0));

    /// <summary>Whether the sprite is simply stretched over the rectangle, for which a smaller copy may do.</summary>
    internal bool IsPlain => Border == default && Type != ImageType.Tiled && Radius <= 0;

    protected internal override void Draw(Painter painter)
    {
        var keepsShape = KeepAspect && Border == default && Type != ImageType.Tiled;
        var rect = keepsShape && Sprite is not null ? Geometry.FitInside(Node.Rect, Sprite.Size) : Node.Rect;
        if (Type != ImageType.Filled || FillAmount >= 1)
        {
            DrawWhole(painter, rect);
        }
        else if (FillAmount > 0)
        {
            if (FillMethod == FillMethod.Radial)
                painter.Clip(Wedge(rect));
            else
                painter.Clip(FilledPart(rect));
            DrawWhole(painter, rect);
            painter.Unclip();
        }
    }

    void DrawWhole(Painter painter, Rect rect)
    {
        if ((StateSprite ?? Sprite) is not { } sprite)
            DrawBox(painter, rect);
        else if (Border != default)
            painter.NineSlice(sprite, Border, rect, ShownColor);
        else if (Type == ImageType.Tiled)
            painter.Picture(sprite.Texture, rect, Tiles(rect.Size / sprite.Size), ShownColor, Radius);
        else if (Radius > 0)
            painter.Picture(sprite.Texture, rect, Tiles(Vector2.One), ShownColor, Radius);
        else
            painter.Picture(sprite.Texture, rect, ShownColor);
    }

    static Rect Tiles(Vector2 count) => new(0, 0, count.X, count.Y);

    void DrawBox(Painter painter, Rect rect)
    {
        var face = new Rect(rect.Min.X, rect.Min.Y + Math.Max(0, Edge - StateSink), rect.Width, rect.Height - Edge);
        if (Edge > 0 && StateColor is null)
        {
            var seenThrough = ShownColor.A * painter.Opacity < 1;
            if (seenThrough)
                painter.ClipOut(face, Radius);
            var edge = new Rect(rect.Min.X, rect.Min.Y, face.Width, face.Height);
            painter.Box(edge, EdgeColor.WithAlpha(EdgeColor.A * Color.A), Radius);
            if (seenThrough)
                painter.Unclip();
        }
        painter.Box(face, ShownColor, Radius);
        if (OutlineWidth > 0)
            painter.Box(face, OutlineColor, Radius, OutlineWidth);
    }

    Rect FilledPart(Rect rect)
    {
        var size = rect.Size * (FillMethod == FillMethod.Horizontal ? new Vector2(FillAmount, 1) : new Vector2(1, FillAmount));
        var corner = FillOrigin is FillOrigin.Right or FillOrigin.Top ? rect.Max - size : rect.Min;
        return new Rect(corner.X, corner.Y, size.X, size.Y);
    }

    SKPath Wedge(Rect rect)
    {
        var shape = (rect, FillAmount, FillOrigin, FillClockwise);
        if (wedge is not null && shape == wedgeShape)
            return wedge;

        // With four steps at twice the rectangle's size, no side of the polygon cuts into the rectangle.
        const int Steps = 4;
        var quarterTurns = FillOrigin switch { FillOrigin.Right => 0, FillOrigin.Top => 1, FillOrigin.Left => 2, _ => 3 };
        var sweep = FillAmount * MathF.Tau * (FillClockwise ? -1 : 1);
        using var builder = new SKPathBuilder();
        builder.MoveTo(rect.Center.X, rect.Center.Y);
        for (var step = 0; step <= Steps; step++)
        {
            var (sin, cos) = MathF.SinCos(quarterTurns * MathF.PI / 2 + sweep * step / Steps);
            builder.LineTo(rect.Center.X + cos * rect.Width * 2, rect.Center.Y + sin * rect.Height * 2);
        }
        builder.Close();
        wedgeShape = shape;
        return wedge = builder.Detach();
    }
}
