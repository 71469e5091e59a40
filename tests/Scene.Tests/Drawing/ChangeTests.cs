/*
 * Checks that the renderer's incremental drawing repaints only what a change touches and still
 * ends with the same pixels as a full drawing. The two theories bring the surface up to date with
 * DrawChanges, change the scene, then call DrawChanges again and judge the rectangles it returns.
 * The surface keeps its pixels between calls, so AssertWindowIsWhole can compare the
 * pieced-together picture with a fresh Draw. Dictionary keys serve as theory data, and the tests
 * look up the delegate by name.
 */
using SkiaSharp;
using static Vesk.Scene.Tests.Drawing.Sketch;

namespace Vesk.Scene.Tests.Drawing;

public sealed class ChangeTests : IDisposable
{
    // Each case changes a screen with a red box behind a picture, a masked box and a text, all in its lower left quarter.
    static readonly Dictionary<string, Action<Node>> Changes = new()
    {
        ["place"] = node => node["red"].X += 1,
        ["colour"] = node => node.Require<Image>("red").Color = Blue,
        ["opacity"] = node => node.Add<CanvasGroup>().Alpha = 0.9f,
        ["pixels"] = node => node.Require<RawImage>("picture").Texture!.SetPixel(0, 0, Blue),
        ["another picture"] = node => node.Require<RawImage>("picture").Texture!.Replace(Quarters().Image),
        ["mask"] = node => node.Require<Mask>("mask").Radius = 20,
        ["order"] = node => node["red"].MoveToFront(),
        ["hidden"] = node => node["red"].Active = false,
        ["switched off"] = node => node.Require<Image>("red").Enabled = false,
        ["text"] = node => node.Require<Text>("text").Value = "第2课",
        ["pose"] = node => node["red"].Add<Pose>().Tilt = 5,
    };

    // What lies over a moving red box, and whether anything of that is seen through it, beside it or around it.
    static readonly Dictionary<string, (bool IsSeen, Action<Node> Dress)> Covers = new()
    {
        ["box"] = (false, node => node.Add<Image>().Color = Blue),
        ["picture"] = (false, node => node.Add<RawImage>().Texture = new Texture(Photo())),
        ["masked box"] = (false, node => Inside(node.Add<Mask>().Node)),
        ["clear box"] = (true, node => node.Add<Image>().Color = Blue.WithAlpha(0.5f)),
        ["faded box"] = (true, node => node.Add<Image>().Node.Add<CanvasGroup>().Alpha = 0.5f),
        ["round box"] = (true, node => node.Add<Image>().Radius = 100),
        ["frame"] = (true, node => node.Add<Image>(image =>
        {
            // With a clear fill only the outline of 9 units is painted, so the red box stays
            // visible through the middle.
            image.Color = Color.Clear;
            image.OutlineWidth = 9;
        })),
        ["clear picture"] = (true, node => node.Add<RawImage>().Texture = Sketch.Paint(2, (x, _) => x == 0 ? Blue : Color.Clear)),
        ["tilted box"] = (true, node => node.Add<Image>().Node.Rotation = 45),
        ["small box"] = (true, node => node.Add<Image>().Node.Size /= 2),
        ["box in a round mask"] = (true, node => Inside(node.Add<Mask>(mask => mask.Radius = 100).Node)),
        ["box in a small mask"] = (true, node => Inside(node.Add<Mask>().Node).Size = node.Size *= 0.6f),
    };

    readonly Sketch sketch = new();
    readonly SKSurface window = SKSurface.Create(new SKImageInfo(200, 200));

    public static TheoryData<string> Names => [.. Changes.Keys];

    [Theory, MemberData(nameof(Names))]
    public void Only_what_changed_is_drawn_again(string name)
    {
        var node = sketch.Place(60, 60);
        // The screen is 200 × 200 with its origin in the centre, so the node of 60 units spans -90
        // to -30 both ways, inside one quarter.
        node.Position = new(-60, -60);
        sketch.Box(Red, node, "red", 50);
        sketch.Place(30, 30, node, "picture").Add<RawImage>().Texture = Quarters();
        sketch.Box(Green, sketch.Place(40, 40, node, "mask").Add<Mask>().Node).Node.X = 30;
        sketch.Place(60, 20, node, "text").Add<Text>(text =>
        {
            text.Value = "第1课";
            text.FontSize = 16;
        });
        // The first call must paint the whole canvas and the second nothing. After that, the
        // rectangles returned below can only come from the change.
        Assert.Equal([new SKRectI(0, 0, 200, 200)], sketch.Renderer.DrawChanges(window.Canvas));
        Assert.Empty(sketch.Renderer.DrawChanges(window.Canvas));

        Changes[name](node);

        // At least one pixel proves that the change was noticed, even where a picture is replaced
        // by one that looks the same. At most 20000 of the 40000 pixels may be painted, and
        // overlapping rectangles count twice.
        Assert.InRange(sketch.Renderer.DrawChanges(window.Canvas).Sum(place => place.Width * place.Height), 1, 200 * 200 / 2);
        AssertWindowIsWhole();
    }

    public static TheoryData<string> CoverNames => [.. Covers.Keys];

    [Theory, MemberData(nameof(CoverNames))]
    public void What_lies_below_something_opaque_is_not_drawn(string name)
    {
        var (isSeen, dress) = Covers[name];
        // At 190 units the box goes from -95..95 to -90..100 when it moves by 5, so a full cover
        // of 200 units hides it before and after.
        var red = sketch.Box(Red, side: 190);
        var cover = sketch.Place(200, 200);
        dress(cover);
        var above = sketch.Box(Green, side: 20);
        sketch.Renderer.DrawChanges(window.Canvas);

        red.Node.X += 5;
        Assert.Equal(isSeen, sketch.Renderer.DrawChanges(window.Canvas).Count > 0);
        AssertWindowIsWhole();
        // The place the green box leaves must be painted again from below, including the moved red
        // box where the cover lets it through.
        above.Node.X += 30;
        sketch.Renderer.DrawChanges(window.Canvas);
        AssertWindowIsWhole();
    }

    [Fact]
    public void Another_canvas_and_one_that_was_lost_are_drawn_whole()
    {
        var whole = new SKRectI(0, 0, 200, 200);
        sketch.Renderer.DrawChanges(window.Canvas);
        using var other = SKSurface.Create(new SKImageInfo(200, 200));
        Assert.Equal([whole], sketch.Renderer.DrawChanges(other.Canvas));
        // The canvas is up to date here, so without this call the next one would have nothing to
        // return.
        sketch.Renderer.ForgetShown();
        Assert.Equal([whole], sketch.Renderer.DrawChanges(other.Canvas));
    }

    public void Dispose() => window.Dispose();

    static Node Inside(Node mask)
    {
        var box = mask.AddChild("inside").Add<Image>(image => image.Color = Blue).Node;
        box.Size = new(200);
        return box;
    }

    static SKImage Photo()
    {
        // The opaque alpha type declares that no pixel is clear, which the "picture" case needs to
        // count as a full cover.
        using var surface = SKSurface.Create(new SKImageInfo(8, 8, SKColorType.Rgba8888, SKAlphaType.Opaque));
        surface.Canvas.Clear(SKColors.Blue);
        return surface.Snapshot();
    }

    void AssertWindowIsWhole()
    {
        // Where a drawing is cut, its edges may be rounded another way.
        var differences = Pixels(sketch.Renderer.Draw)
            .Zip(Pixels(canvas => canvas.DrawSurface(window, 0, 0)), (a, b) => Math.Abs(a - b));
        Assert.InRange(differences.Max(), 0, 2);
    }

    static byte[] Pixels(Action<SKCanvas> draw)
    {
        using var surface = SKSurface.Create(new SKImageInfo(200, 200));
        draw(surface.Canvas);
        using var pixels = surface.PeekPixels();
        return pixels.GetPixelSpan().ToArray();
    }
}
