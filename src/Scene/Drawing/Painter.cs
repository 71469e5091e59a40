using System.Numerics;
using SkiaSharp;

namespace Vesk.Scene;

/// <summary>What a graphic draws with, in its object's own units with y upward. Group opacity is multiplied in here.</summary>
public sealed class Painter
{
    const int MostKeptTints = 2048;

    readonly Dictionary<uint, SKColorFilter> tints = [];
    readonly DrawList list;
    readonly PictureFeed feed;

    // The pixels of the window; null while a capture is drawn, which may wait for whole pictures.
    Rect? window;

    internal Painter(DrawList list, PictureFeed feed)
    {
        this.list = list;
        this.feed = feed;
    }

    /// <summary>From the units drawn in to the surface; a graphic may put a transform of its own in front.</summary>
    public Matrix3x2 Matrix { get; set; }

    public float Opacity { get; internal set; }

    public void Picture(Texture texture, Rect target, Color tint)
    {
        if (!IsDrawable(texture, target))
            return;
        var width = ShownWidth(texture, target.Size);
        var copy = texture.ForWidth(width);
        if (copy.HasReductions && window is { } pixels)
        {
            DrawPatches(texture, copy, target, tint, pixels);
            return;
        }
        var matrix = FromPixels(target, Vector2.One, default);
        ref var command = ref AddTinted(DrawKind.Picture, matrix, copy.ShrunkTo(width).Image, tint);
        command.Target = SKRect.Create(target.Width, target.Height);
    }

    /// <summary>Draws a part of a picture, given in shares from its lower left; beyond 0 to 1 the picture repeats.</summary>
    public void Picture(Texture texture, Rect target, Rect part, Color tint, float radius = 0)
    {
        if (!IsDrawable(texture, target) || part.Width == 0 || part.Height == 0)
            return;
        texture = texture.ShrunkTo(ShownWidth(texture, target.Size / Vector2.Abs(part.Size)));
        var pixels = new Vector2(texture.Width, texture.Height);
        var corner = new Vector2(part.Min.X, 1 - part.Min.Y - part.Height) * pixels;
        var unitsPerPixel = target.Size / (part.Size * pixels);
        var repeats = part.Min.X < 0 || part.Min.Y < 0 || part.Max.X > 1 || part.Max.Y > 1;
        var radii = Vector2.Abs(new Vector2(Geometry.FittingRadius(target, radius)) / unitsPerPixel);

        ref var command = ref AddTinted(DrawKind.Box, FromPixels(target, unitsPerPixel, corner), texture.Shader(repeats), tint);
        command.Target = SKRect.Create(corner.X, corner.Y, part.Width * pixels.X, part.Height * pixels.Y).Standardized;
        command.Radius = new SKSize(radii.X, radii.Y);
        command.Antialias |= radius > 0;
    }

    /// <summary>
    /// Stretches a sprite inside its border; where the target is too small, the corners shrink but keep their shape.
    /// </summary>
    public void NineSlice(Sprite sprite, Insets border, Rect target, Color tint)
    {
        var whole = sprite.Texture;
        if (!IsDrawable(whole, target))
            return;
        var shrink = Math.Min(1, Math.Min(target.Width / border.Horizontal, target.Height / border.Vertical));
        var shownDensity = shrink * MathF.Sqrt(Math.Abs(Matrix.GetDeterminant()));
        var texture = whole.ShrunkTo(whole.Width * shownDensity / sprite.PixelsPerUnit);
        var density = sprite.PixelsPerUnit * texture.Width / whole.Width;
        var (left, right) = StretchedSpan(border.Left, border.Right, texture.Width, density);
        var (top, bottom) = StretchedSpan(border.Top, border.Bottom, texture.Height, density);
        var unitsPerPixel = new Vector2(shrink / density);
        ref var command = ref AddTinted(DrawKind.NineSlice, FromPixels(target, unitsPerPixel, default), texture.Image, tint);
        command.Target = SKRect.Create(target.Width / unitsPerPixel.X, target.Height / unitsPerPixel.Y);
        command.Centre = new SKRectI(left, top, right, bottom);
    }

    /// <summary>Fills a rectangle, or with a stroke draws its outline on the inside.</summary>
    public void Box(Rect rect, Color color, float radius = 0, float stroke = 0)
    {
        if (rect.Width <= 0 || rect.Height <= 0 || color.A <= 0)
            return;
        radius = Math.Max(0, Geometry.FittingRadius(rect, radius) - stroke / 2);
        ref var command = ref AddShape(DrawKind.Box, color, stroke);
        command.Target = rect.Grow(-stroke / 2).ToSkia();
        command.Radius = new SKSize(radius, radius);
    }

    public void Circle(Vector2 middle, float radius, Color color, float stroke = 0) =>
        Box(Geometry.Around(middle, new Vector2(2 * radius)), color, radius, stroke);

    /// <summary>A line with round ends.</summary>
    public void Line(Vector2 from, Vector2 to, float width, Color color)
    {
        if (width > 0)
            AddShape(DrawKind.Line, color, width).Target = new SKRect(from.X, from.Y, to.X, to.Y);
    }

    /// <summary>Fills a path, which the caller keeps until the frame is drawn.</summary>
    public void Path(SKPath path, Color color) => AddShape(DrawKind.Path, color, 0).Content = path;

    /// <summary>Lays calls that were recorded for a surface of that many pixels over a rectangle.</summary>
    internal void Recording(SKPicture recording, Vector2 pixels, Rect target) =>
        AddTinted(DrawKind.Recording, FromPixels(target, target.Size / pixels, default), recording, Color.White);

    /// <summary>Keeps what follows inside a rounded rectangle, until <see cref="Unclip"/>.</summary>
    public void Clip(Rect rect, float radius = 0) => AddClip(DrawKind.Clip, rect, radius);

    /// <summary>Keeps what follows outside a rounded rectangle, until <see cref="Unclip"/>.</summary>
    public void ClipOut(Rect rect, float radius = 0) => AddClip(DrawKind.ClipOut, rect, radius);

    public void Clip(SKPath path) => AddShape(DrawKind.Clip, default, 0).Content = path;

    public void Unclip() => list.Add(DrawKind.Unclip);

    /// <summary>Draws glyphs that were placed with y downward.</summary>
    internal void Glyphs(SKTextBlob blob, Vector2 origin, Color color, float stroke = 0)
    {
        ref var command = ref AddShape(DrawKind.Text, color, stroke);
        command.Matrix = (new Matrix3x2(1, 0, 0, -1, origin.X, origin.Y) * Matrix).ToSkia();
        command.Content = blob;
    }

    /// <summary>What a rectangle of the surface covers of a picture's target, in shares from the upper left.</summary>
    internal static SKRect SharesOf(Rect target, in Matrix3x2 toSurface, Rect covering)
    {
        var fromShares = new Matrix3x2(target.Width, 0, 0, -target.Height, target.Left, target.Top) * toSurface;
        return Matrix3x2.Invert(fromShares, out var toShares) ? covering.Transform(toShares).ToSkia() : SKRect.Empty;
    }

    internal void BeginFrame(Rect? window)
    {
        this.window = window;
        list.Truncate(0);
        if (tints.Count <= MostKeptTints)
            return;
        foreach (var tint in tints.Values)
            tint.Dispose();
        tints.Clear();
    }

    static bool IsDrawable(Texture texture, Rect target) => !texture.IsDisposed && target.Width > 0 && target.Height > 0;

    static bool IsTurned(in Matrix3x2 matrix) => matrix.M12 != 0 || matrix.M21 != 0;

    /// <summary>The pixels between two borders; Skia needs at least one to stretch.</summary>
    static (int Start, int End) StretchedSpan(float before, float after, int pixels, float pixelsPerUnit)
    {
        var start = Math.Clamp((int)MathF.Round(before * pixelsPerUnit), 0, pixels - 1);
        return (start, Math.Clamp(pixels - (int)MathF.Round(after * pixelsPerUnit), start + 1, pixels));
    }

    /// <summary>How many pixels wide a picture has to be so that it is sharp both ways on a target of that size.</summary>
    float ShownWidth(Texture texture, Vector2 target)
    {
        var width = Vector2.TransformNormal(new Vector2(target.X, 0), Matrix).Length();
        var height = Vector2.TransformNormal(new Vector2(0, target.Y), Matrix).Length();
        return Math.Max(width, height * texture.Width / texture.Height);
    }

    void DrawPatches(Texture texture, Texture wanted, Rect target, Color tint, Rect pixels)
    {
        var matrix = FromPixels(target, target.Size, default);
        var patches = feed.Cover(texture, wanted, SharesOf(target, Matrix, pixels));
        foreach (var (image, source, place) in patches)
        {
            ref var command = ref AddTinted(DrawKind.Patch, matrix, image, tint);
            command.Source = source;
            command.Target = place;
            command.Antialias &= patches.Count == 1;
        }
    }

    /// <summary>Lays a picture's pixels, which count downward, over a target, with one pixel at its upper left corner.</summary>
    Matrix3x2 FromPixels(Rect target, Vector2 unitsPerPixel, Vector2 corner) => new Matrix3x2(
        unitsPerPixel.X, 0, 0, -unitsPerPixel.Y,
        target.Min.X - corner.X * unitsPerPixel.X, target.Max.Y + corner.Y * unitsPerPixel.Y) * Matrix;

    ref DrawCommand AddTinted(DrawKind kind, in Matrix3x2 matrix, SKObject content, Color tint)
    {
        var color = Faded(tint);
        ref var command = ref list.Add(kind);
        command.Matrix = matrix.ToSkia();
        command.Content = content;
        command.Color = SKColors.White.WithAlpha(color.Alpha);
        command.Tint = FilterFor(color.WithAlpha(255));

        // Upright pictures that touch would show a seam if their edges were smoothed.
        command.Antialias = IsTurned(matrix);
        return ref command;
    }

    ref DrawCommand AddShape(DrawKind kind, Color color, float stroke)
    {
        ref var command = ref list.Add(kind);
        command.Matrix = Matrix.ToSkia();
        command.Color = Faded(color);
        command.Stroke = stroke;
        command.Antialias = true;
        return ref command;
    }

    void AddClip(DrawKind kind, Rect rect, float radius)
    {
        radius = Geometry.FittingRadius(rect, radius);
        ref var command = ref AddShape(kind, default, 0);
        command.Target = rect.Width > 0 && rect.Height > 0 ? rect.ToSkia() : SKRect.Empty;
        command.Radius = new SKSize(radius, radius);
        command.Antialias = radius > 0 || IsTurned(Matrix);
    }

    SKColor Faded(Color color) => (color with { A = color.A * Opacity }).ToSkia();

    SKColorFilter? FilterFor(SKColor tint)
    {
        if (tint == SKColors.White)
            return null;
        if (!tints.TryGetValue((uint)tint, out var filter))
            tints[(uint)tint] = filter = SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate);
        return filter;
    }
}
