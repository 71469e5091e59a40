/*
 * Draws on one bitmap of Film.Width by Film.Height pixels through Canvas, which writes straight
 * into Frame, so a finished frame can be read from there. The shapes all go through Fill or Pen,
 * which reset one shared paint, and text goes through FontFor, which resizes one of two shared
 * fonts; an instance therefore serves one thread at a time. Pictures are SVG drawings turned into
 * images at the pixel height they are asked for and kept until Dispose. Coordinates are in
 * whatever units the current matrix of Canvas sets, whereas Still and the fast way through Picture
 * work on device pixels.
 */
using SkiaSharp;
using Svg.Skia;

namespace Vesk.Songs;

/// <summary>One frame of a video, and the few shapes that actors draw on it.</summary>
public sealed class Easel : IDisposable
{
    const float CardRadius = 26;
    const float CardEdge = 6;

    static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear);

    readonly Workspace workspace;
    /// <summary>
    /// The one paint behind all shapes. Fill and Pen change it in place, so a paint they return
    /// holds its values only until the next call of either.
    /// </summary>
    readonly SKPaint paint = new() { IsAntialias = true, StrokeCap = SKStrokeCap.Round, StrokeJoin = SKStrokeJoin.Round };
    readonly SKFont latin = new(SKTypeface.FromFamilyName("Quicksand", SKFontStyle.Bold)) { Subpixel = true };
    readonly SKFont chinese = new(SKTypeface.FromFamilyName("Noto Sans CJK SC", SKFontStyle.Bold)) { Subpixel = true };
    /// <summary>
    /// Keyed by height in pixels, so a picture whose size changes from frame to frame adds an image
    /// for each new height, and none is released before Dispose.
    /// </summary>
    readonly Dictionary<(string Name, int Height), SKImage> pictures = [];
    (object Key, SKImage Image)? still;

    public Easel(Workspace workspace)
    {
        this.workspace = workspace;
        Canvas = new SKCanvas(Frame);
    }

    public SKBitmap Frame { get; } = new(Film.Width, Film.Height, SKColorType.Bgra8888, SKAlphaType.Premul);

    public SKCanvas Canvas { get; }

    /// <summary>A picture of the kit, unless the videos have one of their own.</summary>
    public static string FileOf(Workspace workspace, string picture)
    {
        var own = $"content/videos/props/{picture}.svg";
        return File.Exists(Path.Combine(workspace.Root, own)) ? own : $"content/kit/{picture}.svg";
    }

    public static SKRect Around(float x, float y, float width, float height) =>
        SKRect.Create(x - width / 2, y - height / 2, width, height);

    /// <summary>Undoes the moves and clips that are made before it is disposed.</summary>
    public SKAutoCanvasRestore Keep() => new(Canvas, doSave: true);

    /// <summary>Draws what lies behind everything else, again from memory for as long as the key stays the same.</summary>
    public void Still(object key, Action draw)
    {
        // The stored pixels overwrite the whole frame, past any matrix or clip of the canvas. So
        // this has to come before anything else that is drawn on the frame, or that is lost.
        if (still is { } last && last.Key.Equals(key))
        {
            last.Image.ReadPixels(Frame.Info, Frame.GetPixels());
            return;
        }
        draw();
        // The image takes in all that is on the frame by now, not just what the action drew. The
        // old image goes only after the action has succeeded, so a failing one leaves the former
        // image and key in force.
        still?.Image.Dispose();
        still = (key, SKImage.FromBitmap(Frame));
    }

    public void Box(SKRect box, float radius, SKColor color) => Canvas.DrawRoundRect(box, radius, radius, Fill(color));

    public void Outline(SKRect box, float radius, float width, SKColor color) =>
        Canvas.DrawRoundRect(box, radius, radius, Pen(width, color));

    public void Card(SKRect box, SKColor face, SKColor edge, float radius = CardRadius)
    {
        // The edge is the same box moved down by CardEdge, and the face then covers all of it but
        // a rim along the bottom. The card thus reaches 6 units below the box it was given.
        Box(box with { Top = box.Top + CardEdge, Bottom = box.Bottom + CardEdge }, radius, edge);
        Box(box, radius, face);
    }

    /// <summary>Draws a card, and keeps what follows inside it.</summary>
    public void Window(SKRect box, SKColor face, SKColor edge)
    {
        Card(box, face, edge);
        using var shape = new SKRoundRect(box, CardRadius);
        // The clip outlasts this method. The caller has to hold a Keep around the call and dispose
        // it, or all later drawing stays inside the box.
        Canvas.ClipRoundRect(shape, antialias: true);
    }

    public void Disc(float x, float y, float radius, SKColor color) => Canvas.DrawCircle(x, y, radius, Fill(color));

    public void Oval(SKRect box, SKColor color) => Canvas.DrawOval(box, Fill(color));

    public void Ring(float x, float y, float radius, float width, SKColor color) =>
        Canvas.DrawCircle(x, y, radius, Pen(width, color));

    public void Line(SKPoint from, SKPoint to, float width, SKColor color) => Canvas.DrawLine(from, to, Pen(width, color));

    public void Curve(SKPoint from, SKPoint pull, SKPoint to, float width, SKColor color)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(from);
        builder.QuadTo(pull, to);
        using var path = builder.Detach();
        Canvas.DrawPath(path, Pen(width, color));
    }

    /// <summary>A curve that grows thinner from its root to its tip, with round ends.</summary>
    public void Taper(SKPoint root, SKPoint pull, SKPoint tip, float rootWidth, float tipWidth, SKColor color)
    {
        const int Steps = 16;
        // Each side has Steps + 1 points, 17 of them, which makes 34 for the closed outline.
        var sides = new SKPoint[2 * Steps + 2];
        for (var step = 0; step <= Steps; step++)
        {
            var share = (float)step / Steps;
            // A point of the quadratic curve is found by blending twice: once along both legs of
            // root, pull and tip, then between the two results. The line between those results
            // also gives the direction of the curve there.
            var before = Motion.Between(root, pull, share);
            var after = Motion.Between(pull, tip, share);
            var middle = Motion.Between(before, after, share);
            var along = after - before;
            // Divided by the length of the direction here, so that multiplying the direction by it
            // below gives half the width. The lower bound of 1 avoids a division by zero where the
            // points coincide.
            var half = float.Lerp(rootWidth, tipWidth, share) / 2 / Math.Max(1, along.Length);
            var side = new SKPoint(-along.Y * half, along.X * half);
            sides[step] = middle + side;
            // The second side is filled from the back, so the outline runs from root to tip and
            // returns along the other side without crossing. Step 0 fills places 0 and 33, step 16
            // fills 16 and 17.
            sides[^(step + 1)] = middle - side;
        }
        using var builder = new SKPathBuilder();
        builder.MoveTo(sides[0]);
        foreach (var corner in sides)
            builder.LineTo(corner);
        using var path = builder.Detach();
        Canvas.DrawPath(path, Fill(color));
        Disc(root.X, root.Y, rootWidth / 2, color);
        Disc(tip.X, tip.Y, tipWidth / 2, color);
    }

    /// <summary>All that a swinging string sweeps over.</summary>
    public void Lens(SKPoint from, SKPoint to, float pull, SKColor color)
    {
        using var builder = new SKPathBuilder();
        var middle = Motion.Between(from, to, 0.5f);
        builder.MoveTo(from);
        // A quadratic curve gets only halfway to its control point, so the shape bulges by half of
        // the pull on either side.
        builder.QuadTo(middle - new SKPoint(0, pull), to);
        builder.QuadTo(middle + new SKPoint(0, pull), from);
        using var path = builder.Detach();
        Canvas.DrawPath(path, Fill(color));
    }

    public void Lines(SKPoint[] points, float width, SKColor color) =>
        Canvas.DrawPoints(SKPointMode.Polygon, points, Pen(width, color));

    /// <param name="outline">In SVG path notation.</param>
    public void Stroke(string outline, float width, SKColor color)
    {
        using var path = SKPath.ParseSvgPathData(outline);
        Canvas.DrawPath(path, Pen(width, color));
    }

    /// <param name="outline">In SVG path notation.</param>
    public void Shape(string outline, SKColor color)
    {
        using var path = SKPath.ParseSvgPathData(outline);
        Canvas.DrawPath(path, Fill(color));
    }

    /// <param name="length">Negative for one that points up.</param>
    public void Arrow(float x, float y, float length, SKColor color)
    {
        var tip = new SKPoint(x, y + length / 2);
        // The barb keeps the sign of the length, which turns the head round with the shaft. For a
        // length of -100 the tip lies 50 above the centre and the barbs end 30 below the tip.
        var barb = length * 0.3f;
        var width = Math.Abs(length) / 6;
        Line(new(x, y - length / 2), tip, width, color);
        Lines([tip - new SKPoint(barb, barb), tip, tip - new SKPoint(-barb, barb)], width, color);
    }

    /// <summary>
    /// Picks font and size as Text does, so the width fits what Text draws.
    /// </summary>
    public float WidthOf(string text, float size) => FontFor(text, size).MeasureText(text);

    public void Text(string text, float x, float y, float size, SKColor color) =>
        Canvas.DrawText(text, x, y + size * 0.36f, SKTextAlign.Center, FontFor(text, size), Fill(color));

    /// <summary>Draws a picture by its centre.</summary>
    public void Picture(string name, float x, float y, float height, double opacity = 1)
    {
        var image = ImageOf(name, height);
        // The place is worked out from the image's real pixels and not from the height asked for,
        // as the latter was cut to whole pixels.
        var place = Around(x, y, image.Width / Film.Scale, image.Height / Film.Scale);
        var view = Canvas.TotalMatrix;
        // True when an actor has scaled or turned the canvas beyond the film's own scale. Image
        // pixels then no longer match frame pixels one to one, so the image has to be resampled.
        if (view is not { ScaleX: Film.Scale, SkewX: 0 })
        {
            Canvas.DrawImage(image, place, Smooth, Fill(Palette.White.Faded(opacity)));
            return;
        }

        // On whole pixels a picture needs no smoothing, and one that hardly moves costs the encoder nothing.
        using var kept = Keep();
        // The corner has to be mapped before the matrix is reset, since it is given in units and
        // drawn in pixels. Keep brings the matrix back afterwards, and clips stay in force
        // meanwhile.
        var corner = view.MapPoint(place.Location);
        Canvas.ResetMatrix();
        Canvas.DrawImage(image, MathF.Round(corner.X), MathF.Round(corner.Y), SKSamplingOptions.Default,
            Fill(Palette.White.Faded(opacity)));
    }

    /// <summary>Draws a picture as large as the box has room for, on its lower edge.</summary>
    public void Stand(string name, SKRect box)
    {
        var image = ImageOf(name, box.Height);
        // The smaller of the box's height and the height at which the picture is just as wide as
        // the box. A square picture in a box 100 wide and 200 high becomes 100 high and is centred
        // 50 above the lower edge.
        var height = Math.Min(box.Height, box.Width * image.Height / image.Width);
        Picture(name, box.MidX, box.Bottom - height / 2, height);
    }

    public void Dispose()
    {
        // Canvas goes before Frame, because it draws into the memory of Frame.
        foreach (var owned in pictures.Values.Concat<IDisposable>([paint, latin, chinese, Canvas, Frame]))
            owned.Dispose();
        still?.Image.Dispose();
    }

    SKImage ImageOf(string name, float height)
    {
        // Cut to whole pixels, so that near heights share an image: 100 and 100.5 units both give
        // 135 pixels.
        var pixels = (int)(height * Film.Scale);
        return pictures.TryGetValue((name, pixels), out var image)
            ? image
            : pictures[(name, pixels)] = Rasterise(name, pixels);
    }

    SKImage Rasterise(string name, int height)
    {
        using var svg = new SKSvg();
        var file = FileOf(workspace, name);
        var drawing = svg.FromSvg(workspace.Read(file)) ?? throw new ContentException($"{file}: the drawing cannot be read");
        var scale = height / drawing.CullRect.Height;
        // The width follows from the drawing's proportions and is rounded up, so that its right
        // edge is not cut off.
        using var surface = SKSurface.Create(Frame.Info.WithSize((int)Math.Ceiling(drawing.CullRect.Width * scale), height));
        surface.Canvas.Scale(scale);
        surface.Canvas.DrawPicture(drawing);
        return surface.Snapshot();
    }

    SKFont FontFor(string text, float size)
    {
        // One character outside ASCII puts the whole text into the Chinese font, so Latin letters
        // beside it are drawn in that font too.
        var font = text.All(char.IsAscii) ? latin : chinese;
        font.Size = size;
        return font;
    }

    SKPaint Fill(SKColor color)
    {
        paint.Color = color;
        paint.IsStroke = false;
        return paint;
    }

    SKPaint Pen(float width, SKColor color)
    {
        paint.Color = color;
        paint.IsStroke = true;
        paint.StrokeWidth = width;
        return paint;
    }
}
