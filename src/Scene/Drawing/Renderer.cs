using System.Numerics;
using SkiaSharp;

namespace Vesk.Scene;

/// <summary>Draws a stage on a canvas or into a picture, and says what lies on top at a point.</summary>
public sealed class Renderer
{
    // Pictures this many units outside the view are decoded, and then uploaded, before a pan or a scroll brings them in.
    const float DecodedAround = 600;
    const float UploadedAround = 280;
    const int FramesBetweenLooksAround = 8;

    readonly Stage stage = Stage.Current;
    readonly DrawOrder order = new();
    readonly PictureFeed feed = new();
    readonly Painter painter;
    readonly FrameChanges changes = new();
    readonly SKRegion region = new();

    // For each mask of the frame, the box in world units outside which nothing shows.
    readonly List<Rect> maskViews = [];
    Matrix3x2 worldToCanvas;
    int openMask;
    int drawnEntries;
    (SKCanvas?, Color, Color, Rect) shownGround;

    public Renderer() => painter = new Painter(DrawList, feed);

    public Color Background { get; set; } = Color.Black;

    /// <summary>The calls of the frame that was drawn last.</summary>
    public DrawList DrawList { get; } = new();

    /// <summary>The graphic that the pointer meets at a world point, as the scene is now; none outside the screen.</summary>
    public Graphic? HitTest(Vector2 world)
    {
        if (!stage.Root.Rect.Contains(world))
            return null;
        order.Build(stage.Root);
        return order.TopAt(world);
    }

    /// <summary>Draws on a canvas that has the window's size.</summary>
    public void Draw(SKCanvas canvas)
    {
        RecordScreen(canvas);
        Paint(canvas, null, 0);
    }

    /// <summary>
    /// Draws on the window's canvas what has changed since the last call, and says where; that holds until the next call. A still
    /// screen draws nothing. Only a canvas in memory keeps its pixels: a graphics card draws all of a frame that has changed.
    /// </summary>
    public IReadOnlyList<SKRectI> DrawChanges(SKCanvas canvas)
    {
        RecordScreen(canvas);
        var ground = (canvas, Background, stage.Screen.Surround, stage.Screen.Viewport);
        var size = stage.Screen.WindowSize;
        if (ground != shownGround)
            changes.Forget();
        shownGround = ground;
        // Pictures reach a graphics card by being drawn, also those of a screen that still opens behind another.
        var isInMemory = canvas.Context is null;
        var places = changes.Find(DrawList, new SKSizeI((int)size.X, (int)size.Y), seesHidden: !isInMemory);
        if (places.Count > 0)
            Paint(canvas, isInMemory ? places : null, changes.FirstSeen());
        return places;
    }

    /// <summary>What <see cref="DrawChanges"/> drew may be gone; the next call draws everything.</summary>
    public void ForgetShown() => changes.Forget();

    /// <summary>The whole screen as a picture; no window is needed.</summary>
    public Texture Capture() => Capture(new Rect(default, stage.Screen.Size));

    /// <summary>
    /// A rectangle of the screen, in pixels from the lower left. The scene is drawn again for it, so a scale above 1 gives a
    /// sharp picture from a small window; after <see cref="Wait.EndOfFrame"/> it is the frame just shown.
    /// </summary>
    public Texture Capture(Rect pixels, float scale = 1)
    {
        var view = Rect.Between(stage.Screen.ToWorld(pixels.Min), stage.Screen.ToWorld(pixels.Max));
        var size = Vector2.Round(pixels.Size * scale);
        return Texture.Paint((int)size.X, (int)size.Y, canvas => Draw(canvas, view, new Rect(default, size)));
    }

    /// <summary>The whole screen as drawing calls, which any thread can paint later and at any size.</summary>
    public SKPicture Snapshot()
    {
        using var recorder = new SKPictureRecorder();
        var target = new Rect(default, stage.Screen.Size);
        Draw(recorder.BeginRecording(target.ToSkia()), stage.Root.Rect, target);
        return recorder.EndRecording();
    }

    /// <summary>
    /// One object with all below it, as far as it is on the screen now, on a clear ground of the screen's size. Pictures are
    /// taken in the state in which the window has them.
    /// </summary>
    internal SKPicture Snapshot(Node node)
    {
        using var recorder = new SKPictureRecorder();
        var target = new Rect(default, stage.Screen.Size);
        var canvas = recorder.BeginRecording(target.ToSkia());
        canvas.ClipRect(target.ToSkia());
        Record(node, stage.Root.Rect, target, hurried: true);
        DrawList.Replay(canvas);
        return recorder.EndRecording();
    }

    void Draw(SKCanvas canvas, Rect view, Rect target)
    {
        Record(stage.Root, view, target, hurried: false);
        canvas.Clear(Background.ToSkia());
        DrawList.Replay(canvas);
    }

    void RecordScreen(SKCanvas canvas)
    {
        var viewport = stage.Screen.Viewport;
        Record(stage.Root, stage.Root.Rect, viewport, hurried: true);
        if (feed.SendAhead(canvas, viewport))
            changes.Forget((int)viewport.X, (int)viewport.Y);
    }

    void Paint(SKCanvas canvas, List<SKRectI>? places, int first)
    {
        var saved = canvas.Save();
        if (places is not null)
            ClipTo(canvas, places);
        if (stage.Screen.Size != stage.Screen.WindowSize)
        {
            canvas.Clear(stage.Screen.Surround.ToSkia());
            canvas.ClipRect(stage.Screen.Viewport.ToSkia());
        }
        canvas.Clear(Background.ToSkia());
        DrawList.Replay(canvas, places, first);
        canvas.RestoreToCount(saved);
    }

    void ClipTo(SKCanvas canvas, List<SKRectI> places)
    {
        region.SetEmpty();
        foreach (var place in places)
            region.Op(place, SKRegionOperation.Union);
        canvas.ClipRegion(region);
    }

    void Record(Node root, Rect view, Rect target, bool hurried)
    {
        var scale = target.Size / view.Size;
        worldToCanvas = new Matrix3x2(scale.X, 0, 0, -scale.Y, target.X - view.Left * scale.X, target.Y + view.Top * scale.Y);
        feed.BeginFrame();
        painter.BeginFrame(hurried ? target : null);
        order.Build(root);
        // Other graphics than in the last frame may be a new screen, whose pictures are best decoded side by side.
        if (order.Entries.Length != drawnEntries || stage.Clock.Frame % FramesBetweenLooksAround == 0)
            LookAround(view);
        drawnEntries = order.Entries.Length;
        maskViews.Clear();
        foreach (var (mask, outer, warp) in order.Masks)
        {
            maskViews.Add(mask.Node.Rect.Transform(mask.Node.LocalToWorld * order.Warps[warp])
                .Intersect(outer == DrawOrder.NoMask ? view : maskViews[outer]));
        }

        openMask = DrawOrder.NoMask;
        foreach (ref readonly var entry in order.Entries)
        {
            var mask = entry.Context.Mask;
            if (entry.Context.Opacity > 0)
                Record(entry.Graphic, entry.Context, mask == DrawOrder.NoMask ? view : maskViews[mask]);
        }
        SwitchMask(DrawOrder.NoMask);
    }

    void LookAround(in Rect view)
    {
        var area = view.Grow(DecodedAround);
        var near = view.Grow(UploadedAround);
        feed.ForgetExpected();
        foreach (ref readonly var entry in order.Entries)
        {
            if (entry.Graphic is not Image { IsInvisible: false, Sprite: { } sprite } image
                || !image.Node.WorldRect.Overlaps(area))
            {
                continue;
            }
            var node = image.Node;
            if (image.IsPlain)
            {
                feed.Expect(sprite.Texture, node.WorldRect.Width * worldToCanvas.M11,
                    Painter.SharesOf(node.Rect, node.LocalToWorld, near));
            }
            else
            {
                sprite.Texture.DecodeAhead();
            }
        }
    }

    void Record(Graphic graphic, in DrawOrder.Context context, in Rect view)
    {
        var complete = DrawList.Count;
        try
        {
            var localToWorld = graphic.Node.LocalToWorld * order.Warps[context.Warp];
            if (view.IsEmpty || graphic.IsInvisible || !graphic.Bounds.Transform(localToWorld).Overlaps(view))
                return;
            SwitchMask(context.Mask);
            complete = DrawList.Count;
            painter.Matrix = localToWorld * worldToCanvas;
            painter.Opacity = context.Opacity;
            graphic.Draw(painter);
        }
        catch (Exception failure)
        {
            // Half a graphic could leave a clip open and hide all that follows.
            DrawList.Truncate(complete);
            stage.Report(failure, graphic.Node);
        }
    }

    // An outer mask is listed before its inner ones, so the higher index is never the outer of the two.
    void SwitchMask(int wanted)
    {
        for (; openMask > wanted; openMask = order.Masks[openMask].Outer)
            painter.Unclip();
        if (openMask == wanted)
            return;
        var (mask, outer, warp) = order.Masks[wanted];
        SwitchMask(outer);
        painter.Matrix = mask.Node.LocalToWorld * order.Warps[warp] * worldToCanvas;
        painter.Clip(mask.Node.Rect, mask.Radius);
        openMask = wanted;
    }
}
