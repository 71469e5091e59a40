/*
 * Checks what the renderer shows and what the pointer hits: order, groups, masks, poses, canvas
 * scaling, the upright letterbox, and particles and trails over time. Tests build a small scene
 * with Sketch, then compare pixels, and often HitTest at the same point, since both should agree
 * except where a setting separates them. World points count from the centre of the screen, while
 * captures and screen points count from its lower left corner. Time moves only through Stage.Step
 * and Stage.Run, so results that depend on it are exact.
 */
using System.Numerics;
using SkiaSharp;
using static Vesk.Scene.Tests.Drawing.Sketch;

namespace Vesk.Scene.Tests.Drawing;

public sealed class RendererTests
{
    // Each case changes a first panel with a red and then a green box, and an empty second panel.
    static readonly Dictionary<string, (Action<Sketch, Node> Change, string Seen, string? Hit)> OrderCases = new()
    {
        ["the later one is on top"] = ((_, _) => { }, "green", "green"),
        ["sibling order"] = ((_, panel) => panel["red"].MoveToFront(), "red", "red"),
        ["hidden"] = ((_, panel) => panel["green"].Active = false, "red", "red"),
        ["switched off"] = ((_, panel) => panel.Require<Image>("green").Enabled = false, "red", "red"),
        ["scaled to nothing"] = ((_, panel) => panel["green"].SetScale(0), "red", "red"),
        ["invisible but catching"] = ((_, panel) => panel.Require<Image>("green").Color = Color.Clear, "red", "green"),
        ["not catching"] = ((_, panel) => panel.Require<Image>("green").CatchesPointer = false, "green", "red"),
        ["a group lets through"] = ((_, panel) => panel.Add<CanvasGroup>().BlocksPointer = false, "green", null),
        ["a faded group still catches"] = ((_, panel) => panel.Add<CanvasGroup>().Alpha = 0, "black", "green"),
        ["groups multiply"] = ((_, panel) => Fade(panel, panel["green"]), "#604000", "green"),
        ["lifted"] = ((_, panel) => Lift(panel["red"], 1), "red", "red"),
        ["lowered"] = ((_, panel) => Lift(panel["green"], -1), "red", "red"),
        ["lifted and put back"] = ((_, panel) => Lift(panel["red"], 1).Remove(), "green", "green"),
        ["an order without override"] = ((_, panel) => Lift(panel["red"], 1).OverrideSorting = false, "green", "green"),
        ["the same below no canvas"] = (OrderWithoutAnyCanvas, "green", "green"),
        ["the higher order wins"] = ((_, panel) => LiftBoth(panel), "red", "red"),
        ["never above a later panel"] = (LiftUnderLaterPanel, "blue", "blue"),
        ["masked"] = ((sketch, panel) => MaskAside(sketch, panel["green"]), "red", "red"),
        ["lifted out of a mask"] = ((sketch, panel) => Lift(MaskAside(sketch, panel["green"]), 1), "green", "green"),
    };

    readonly Sketch sketch = new();

    public static TheoryData<string> Orders => [.. OrderCases.Keys];

    [Theory, MemberData(nameof(Orders))]
    public void What_is_drawn_on_top_is_hit_first(string name)
    {
        var (change, seen, hit) = OrderCases[name];
        // A panel is a draw scope, which bounds the sorting inside it: red lifted to 9 in this
        // panel still stays below blue in the second one.
        var panel = sketch.Place(name: "first").Add<Panel>().Node;
        sketch.Place(name: "second").Add<Panel>();
        sketch.Box(Red, panel, "red");
        sketch.Box(Green, panel, "green");

        change(sketch, panel);

        // Asked before this test has drawn anything, so the hit must be right without an earlier
        // frame. It is null when nothing catches the pointer.
        Assert.Equal(hit, sketch.Renderer.HitTest(Vector2.Zero)?.Node.Name);
        sketch.AssertPixels($"0,0={seen}");
    }

    /// <summary>
    /// The mask is 100 units square. Turned by 45 degrees it reaches 70.7 along the axes, so 62,0
    /// shows, but 45,45 does not. With a radius of 40 the corner's circle is centred at 10,10;
    /// 45,45 is 49.5 away from it and is cut.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 45, 45, true)]
    [InlineData(0, 0, 55, 0, false)]
    [InlineData(45, 0, 45, 45, false)]
    [InlineData(45, 0, 62, 0, true)]
    [InlineData(0, 40, 45, 45, false)]
    [InlineData(0, 40, 45, 5, true)]
    [InlineData(45, 40, 62, 0, false)]
    public void A_mask_cuts_picture_and_pointer_alike(float rotation, float radius, int x, int y, bool shows)
    {
        var mask = sketch.Place().Add<Mask>(made => made.Radius = radius).Node;
        mask.Rotation = rotation;
        // Much larger than the mask, so that only the mask decides what shows at the tested
        // points.
        sketch.Box(Red, mask, side: 400);

        sketch.AssertPixels($"{x},{y}={(shows ? "red" : "black")}");
        Assert.Equal(shows, sketch.Renderer.HitTest(new Vector2(x, y)) is not null);
    }

    [Fact]
    public void Nested_masks_add_up_and_end_with_their_objects()
    {
        var outer = sketch.Box(Color.White).Node.Add<Mask>(mask => mask.ShowGraphic = false).Node;
        foreach (var (x, color) in new[] { (-60, Red), (60, Green) })
        {
            // This mask spans 30 to 90 on its side, and the outer one ends before 60. Only the
            // overlap shows, so 40 has colour and 60 is black, although it is the middle of the
            // inner mask.
            var inner = sketch.Place(60, 200, outer).Add<Mask>().Node;
            inner.X = x;
            sketch.Box(color, inner, side: 400);
        }
        // Lies outside the outer mask and is drawn after it, so it shows only if the mask's cut
        // has ended with its children.
        sketch.Box(Blue, side: 20).Node.Y = 80;

        sketch.AssertPixels("-40,0=red -60,0=black -40,60=black 0,0=black 40,0=green 60,0=black 0,80=blue");
    }

    [Fact]
    public void A_graphic_that_fails_spoils_nothing_else()
    {
        sketch.Place().Add<Faulty>();
        sketch.Box(Red);

        Assert.Equal(Red, sketch.Renderer.Capture().GetPixel(140, 140));
        Assert.Single(sketch.Failures);
    }

    [Fact]
    public void What_is_out_of_view_is_skipped()
    {
        sketch.Box(Red).Node.X = 160;
        // Inside the screen but outside its mask: the box spans 40 to 60, the mask only -10 to 10.
        sketch.Box(Red, sketch.Place(20, 20).Add<Mask>().Node, side: 20).Node.X = 50;
        sketch.Box(Green).Node.X = 140;

        sketch.AssertPixels("95,0=green");
        // Only the green box may have left a command. The list is read after AssertPixels, which
        // does the drawing.
        Assert.Equal(1, sketch.Renderer.DrawList.Commands.Length);
    }

    [Fact]
    public void A_pose_moves_the_drawing_with_its_masks_and_leaves_the_object_to_the_pointer()
    {
        var shown = sketch.Place(40, 40).Add<Mask>().Node;
        shown.SetScale(0.5f);
        sketch.Box(Red, shown, side: 400);
        shown.Add<Pose>(pose =>
        {
            // The scaled mask spans -10 to 10. The shift moves it to 40..60, and stretching three
            // times from the foot at its lower middle keeps y = -10 and raises the top to -10 + 60
            // = 50.
            pose.Shift = new(50, 0);
            pose.Foot = new(0.5f, 0);
            pose.Stretch = new(1, 3);
        });

        sketch.AssertPixels("0,0=black 45,-8=red 45,45=red 45,55=black 65,0=black 50,-15=black");
        Assert.Equal("box", sketch.Renderer.HitTest(Vector2.Zero)?.Node.Name);
        Assert.Null(sketch.Renderer.HitTest(new Vector2(50, 0)));
    }

    [Fact]
    public void A_frame_with_moving_things_allocates_nothing()
    {
        var moving = sketch.Place().Add<Mask>(mask => mask.Radius = 9).Node;
        moving.Add<CanvasGroup>().Alpha = 0.5f;
        Lift(sketch.Box(Red, moving).Node, 1);
        sketch.Box(Green, moving).Sprite = new Sprite("", Quarters(), 1, new Insets(8));
        moving.Add<Pose>(pose => pose.Tilt = 5);
        sketch.Place(parent: moving).Add<RawImage>(raw =>
        {
            raw.Texture = Quarters();
            raw.Radius = 5;
        });
        sketch.Place(parent: moving).Add<Text>(text =>
        {
            text.Value = "第 <color=red>1</color> 课";
            text.OutlineWidth = 2;
        });
        sketch.Place().Add<Particles>(particles => particles.Lifetime = new Vector2(99)).Play();
        using var surface = SKSurface.Create(new SKImageInfo(200, 200));
        var canvas = surface.Canvas;

        long Allocated()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var frame = 0; frame < 10; frame++)
            {
                moving.Rotation += 3;
                sketch.Stage.Step(0.02);
                sketch.Renderer.Draw(canvas);
            }
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }

        // The first round may allocate while caches and buffers fill; only the second one, with
        // everything warm, has to be free of managed allocations on this thread.
        Allocated();
        Assert.Equal(0, Allocated());
    }

    [Fact]
    public void Any_rectangle_can_be_read_back_at_any_scale()
    {
        sketch.Place().Add<RawImage>().Texture = Quarters();

        var part = sketch.Renderer.Capture(new Rect(100, 60, 80, 80), scale: 2);

        Assert.Equal((160, 160), (part.Width, part.Height));
        // Two pixels make one unit, counted from the corner at 100,60. Pixel 20,20 is thus screen
        // point 110,70, in the lower right quarter and white, while 120,20 is 160,70, beyond the
        // picture's edge at 150.
        Assert.Equal([Color.White, Green, Color.Black], [part.GetPixel(20, 20), part.GetPixel(20, 140), part.GetPixel(120, 20)]);
    }

    [Theory]
    [InlineData(1280, 720, 0, 1920, 1080)]
    [InlineData(1024, 768, 0, 1920, 1440)]
    [InlineData(1024, 768, 1, 1440, 1080)]
    [InlineData(5120, 2160, 1, 2560, 1080)]
    public void The_canvas_keeps_its_width_or_height(int width, int height, float match, float unitsWide, float unitsHigh)
    {
        // Match 0 keeps the reference width and 1 the height: for 1024 × 768 this gives 1920 × 768
        // / 1024 = 1440 units high, or 1080 × 1024 / 768 = 1440 wide.
        var scaler = sketch.Canvas.Require<CanvasScaler>();
        sketch.Stage.Screen.Resize(width, height);
        scaler.ReferenceResolution = new Vector2(1920, 1080);
        scaler.Match = match;

        Assert.Equal(unitsWide, sketch.Canvas.Width, 0.01);
        Assert.Equal(unitsHigh, sketch.Canvas.Height, 0.01);
        Assert.Equal(-unitsHigh / 2, sketch.Stage.Screen.ToWorld(Vector2.Zero).Y, 0.01);
    }

    [Fact]
    public void Portrait_is_letterboxed_from_the_next_frame_on()
    {
        var screen = sketch.Stage.Screen;
        screen.Resize(320, 160);
        sketch.Box(Red, side: 2000);

        screen.UprightWidth = 100;
        screen.Surround = Green;
        // The request waits for the next step, so sizes stay consistent within the running frame.
        Assert.Equal(320, screen.Width);
        Assert.True(screen.IsTurning);
        sketch.Stage.Step(0.02);

        Assert.Equal((90, 160), (screen.Width, screen.Height));
        Assert.Equal(100, MathF.Round(sketch.Canvas.Width));
        Assert.False(screen.IsTurning);
        // The upright part is 90 pixels wide, which leaves (320 - 90) / 2 = 115 on each side.
        // Window rows count from the top, so row 10 becomes 160 - 10 = 150.
        Assert.Equal(new Vector2(0, 150), screen.FromWindow(new Vector2(115, 10)));
        Assert.Null(sketch.Renderer.HitTest(screen.ToWorld(new Vector2(-5, 80))));
        using var surface = SKSurface.Create(new SKImageInfo(320, 160));
        sketch.Renderer.Draw(surface.Canvas);
        var window = new Texture(surface.Snapshot());
        Assert.Equal([Green, Red, Red, Green], new[] { 113, 116, 203, 206 }.Select(x => window.GetPixel(x, 80)));

        screen.Resize(400, 200);
        // Leaving the upright shape takes effect at once, without a step.
        screen.UprightWidth = null;
        Assert.Equal((400, 200), (screen.Width, screen.Height));
        Assert.Equal(200, MathF.Round(sketch.Canvas.Width));
    }

    [Fact]
    public void Particles_fly_and_die_and_a_trail_follows_its_object()
    {
        var particles = sketch.Place().Add<Particles>(made =>
        {
            made.Direction = new(90);
            made.Speed = new(100);
            made.Lifetime = new(1);
            made.Drag = 0;
            made.Color = Red;
        });
        var trail = sketch.Place().Add<Trail>(made =>
        {
            made.Color = Green;
            made.Lifetime = 0.4f;
            made.EndWidth = 16;
        });
        particles.Play();
        trail.Node.TweenValue(0, -90, 0.5f, x => trail.Node.X = x).Ease(Ease.Linear);

        sketch.Stage.Run(0.5);
        // After half a second the particles are 100 × 0.5 = 50 units up. The trail keeps the last
        // 0.4 seconds, so at 180 units a second it begins near -18, and -2 is already black. By
        // 1.1 seconds both lifetimes are over.
        sketch.AssertPixels("0,50=red 0,25=black -60,0=green -30,0=green -2,0=black");
        sketch.Stage.Run(0.6);
        Assert.False(particles.IsPlaying);
        Assert.Equal(default, sketch.InkBounds());
    }

    static Canvas Lift(Node node, int order) =>
        node.Add<Canvas>(canvas =>
        {
            canvas.OverrideSorting = true;
            canvas.SortingOrder = order;
        });

    static void OrderWithoutAnyCanvas(Sketch sketch, Node panel)
    {
        sketch.Canvas.Get<Canvas>()?.Remove();
        Lift(panel["red"], 1).OverrideSorting = false;
    }

    static void LiftBoth(Node panel)
    {
        Lift(panel["red"], 3);
        Lift(panel["green"], 2);
    }

    static void LiftUnderLaterPanel(Sketch sketch, Node panel)
    {
        Lift(panel["red"], 9);
        sketch.Box(Blue, sketch.Canvas["second"], "blue");
    }

    /// <summary>
    /// For the panel and its green box the alphas multiply to 0.25. Red at 0.5 is then covered by a
    /// quarter of green: 0.5 × 0.75 = 0.375 gives 60 in hex, and 0.25 of green gives 40.
    /// </summary>
    static void Fade(params Node[] nodes) => Array.ForEach(nodes, node => node.Add<CanvasGroup>().Alpha = 0.5f);

    static Node MaskAside(Sketch sketch, Node node)
    {
        var mask = sketch.Place(10, 10, node.Parent).Add<Mask>().Node;
        mask.X = 30;
        // The box keeps its place over the centre, while the mask lets only 25 to 35 through. At
        // the centre it is therefore cut away, unless a canvas of its own lifts it out.
        node.SetParent(mask, keepPlace: true);
        return node;
    }

    sealed class Panel : Component, IDrawScope;

    sealed class Faulty : Graphic
    {
        protected override void Draw(Painter painter)
        {
            // Leaves a tiny clip behind before it fails, so the next graphic shows only if the
            // renderer restores the canvas itself.
            painter.Clip(new Rect(0, 0, 1, 1));
            throw new InvalidOperationException();
        }
    }
}
