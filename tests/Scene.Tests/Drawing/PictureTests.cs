/*
 * Draws images and raw images in many settings and checks single pixels, then follows textures
 * through decoding, shrinking, late loading and disposal. The two case tables pair a change with
 * the expected points, written as "x,y=colour" from the centre with y upwards; a theory builds the
 * picture, applies the change by name and hands the points to AssertPixels. The tests of large
 * pictures draw into a 1920 × 1080 bitmap instead, frame by frame, because a full-size copy may
 * arrive later than the smaller ones added with AddReduction.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using static Vesk.Scene.Tests.Drawing.Sketch;
using SkiaSharp;

namespace Vesk.Scene.Tests.Drawing;

public sealed class PictureTests
{
    // Each case changes an image of 100 × 100 units that shows the four quarters.
    static readonly Dictionary<string, (Action<Image> Change, string Pixels)> ImageCases = new()
    {
        ["plain"] = (_ => { }, "-45,45=red 45,45=green -45,-45=blue 45,-45=white 52,0=black"),
        ["tinted"] = (image => image.Color = new Color(1, 0.5f, 0), "-25,25=red 25,25=#008000 -25,-25=black 25,-25=#FF8000"),
        ["half transparent"] = (image => image.Color = Color.White.WithAlpha(0.5f), "-25,25=#800000"),
        ["turned"] = (image => image.Node.Rotation = 90, "-25,25=green -25,-25=red"),
        ["mirrored"] = (image => image.Node.Scale = new Vector2(-1, 1), "-25,25=green 25,25=red"),
        ["tiled"] = (image => image.Type = ImageType.Tiled, "-40,-40=blue -20,-40=white 0,-40=blue 0,20=red"),
        ["native size"] = (image => Stretched(image).SetNativeSize(), "-15,15=red -25,15=black"),
        ["keeps its shape"] = (image =>
        {
            // The node becomes 200 × 100, but the square picture stays 100 × 100 in the middle, so
            // it ends at -50.
            image.KeepAspect = true;
            image.Node.Width = 200;
        }, "-45,45=red -55,45=black"),
        ["rounded"] = (image => image.Radius = 999, "-45,45=black -30,30=red 30,-30=white"),
        ["sliced"] = (image => image.Sprite = Frame(), "-42,0=red -38,0=blue 0,42=red 0,38=blue 45,-45=red"),
        ["sliced by its own border"] = (image =>
        {
            image.Sprite = new Sprite("", Frame().Texture);
            // The sprite is made without a border here, so the image's own inset counts: red
            // reaches from -50 to -30.
            image.Slice = new Insets(20);
        }, "-32,0=red -28,0=blue"),
        ["sliced, too low for its border"] = (image =>
        {
            image.Sprite = Frame();
            // Two borders of 10 units do not fit into a height of 10, so they have to shrink: at y
            // = 3 the upper border still shows, and y = 7 is outside the image.
            image.Node.Height = 10;
        }, "-47,0=red 0,3=red 0,7=black"),
        ["sliced, at a quarter of its pixels"] = (image =>
        {
            image.Sprite = Frame();
            // The border of 10 units becomes 5, from -25 to -20. Its 20 texture pixels thus land
            // on 5 screen pixels, a quarter.
            image.Node.Scale = new Vector2(0.5f);
        }, "-23,0=red -17,0=blue -27,0=black"),
        ["filled from the left"] = (Fill(FillMethod.Horizontal, FillOrigin.Left, 0.3f), "-22,25=red -18,25=black"),
        ["filled from the right"] = (Fill(FillMethod.Horizontal, FillOrigin.Right, 0.3f), "22,25=green 18,25=black"),
        ["filled from below"] = (Fill(FillMethod.Vertical, FillOrigin.Bottom, 0.3f), "-25,-22=blue -25,-18=black"),
        ["filled round"] = (Fill(FillMethod.Radial, FillOrigin.Top, 0.625f),
            "48,48=green 48,-48=white -10,-40=blue -40,-10=black"),
        ["filled round, backwards"] = (Fill(FillMethod.Radial, FillOrigin.Top, 0.25f, false),
            "-25,25=red 25,25=black -25,-25=black"),
        ["nearly full"] = (Fill(FillMethod.Radial, FillOrigin.Top, 0.99f), "-48,48=red 48,48=green -48,-48=blue 48,-48=white"),
        ["empty"] = (Fill(FillMethod.Radial, FillOrigin.Top, 0), "25,25=black"),
        ["a button's face"] = (image => ButtonFace(image), "0,0=red 0,-45=blue 0,48=green -48,48=black"),
        ["a fading button hides its edge"] = (image => ButtonFace(image).Node.Add<CanvasGroup>().Alpha = 0.5f,
            "0,0=#800000 0,-45=#000080"),
        ["a freed texture"] = (image => image.Sprite!.Texture.Dispose(), "-25,25=black"),
        ["a pixel written later"] = (image => image.Sprite!.Texture.Fill(Green), "-25,25=green"),
    };

    /// <summary>
    /// UvRect counts from the lower left of the picture, so (0, 0.5, 1, 0.5) is its upper half, and
    /// a negative height turns it over. Values past 1 wrap: when scrolled by 0.5, the point at x =
    /// 25 reads 0.75 + 0.5 = 1.25, which is 0.25 again and red.
    /// </summary>
    static readonly Dictionary<string, (Action<RawImage> Change, string Pixels)> RawCases = new()
    {
        ["a part"] = (raw => raw.UvRect = new Rect(0, 0.5f, 1, 0.5f), "-25,-25=red 25,25=green"),
        ["scrolled"] = (raw => raw.UvRect = new Rect(0.5f, 0, 1, 1), "-25,25=green 25,25=red"),
        ["flipped"] = (raw => raw.UvRect = new Rect(0, 1, 1, -1), "-25,25=blue 25,-25=green"),
        ["contained"] = (raw =>
        {
            raw.Fit = PictureFit.Contain;
            raw.Node.Width = 180;
        }, "-45,25=red -55,25=black"),
        ["covering"] = (raw =>
        {
            // To fill 180 × 100 the square picture grows to 180 × 180 and loses its top and
            // bottom, so the corners of the node still show the outer quarters.
            raw.Fit = PictureFit.Cover;
            raw.Node.Width = 180;
        }, "-85,45=red -85,55=black 85,-45=white"),
    };

    readonly Sketch sketch = new();

    public static TheoryData<string> Images => [.. ImageCases.Keys];

    public static TheoryData<string> RawImages => [.. RawCases.Keys];

    [Theory, MemberData(nameof(Images))]
    public void An_image_draws(string name)
    {
        var image = sketch.Place().Add<Image>(made => made.Sprite = new Sprite(Quarters()));
        // Draws once before the change, so that a case also fails if the renderer goes on using
        // something it kept from the first drawing, such as the old pixels of a texture written
        // later.
        sketch.Renderer.Capture();
        ImageCases[name].Change(image);
        sketch.AssertPixels(ImageCases[name].Pixels);
    }

    [Theory, MemberData(nameof(RawImages))]
    public void A_raw_image_draws(string name)
    {
        RawCases[name].Change(sketch.Place().Add<RawImage>(raw => raw.Texture = Quarters()));
        sketch.AssertPixels(RawCases[name].Pixels);
    }

    [Fact]
    public void Pictures_survive_encoding_and_count_rows_from_the_bottom()
    {
        foreach (var bytes in new[] { Quarters().ToPng(), Quarters().ToJpeg(100) })
        {
            var read = Texture.Decode(bytes)!;
            // Row 5 is near the bottom, where blue lies. The comparison is loose because JPEG does
            // not keep colours exactly.
            Assert.True(AreAlike(Blue, read.GetPixel(5, 5)));
            Assert.True(AreAlike(Green, read.GetPixel(30, 28)));
            Assert.Null(Texture.Decode(bytes.AsSpan(0, bytes.Length / 2)));
        }
        Assert.Null(Texture.Decode("no picture"u8));
        Assert.Null(Texture.Decode([]));
    }

    // Red and green are stored above, blue and white below.
    [Theory]
    [InlineData(1, "red green")]
    [InlineData(2, "green red")]
    [InlineData(3, "white blue")]
    [InlineData(4, "blue white")]
    [InlineData(5, "red blue")]
    [InlineData(6, "blue red")]
    [InlineData(7, "white green")]
    [InlineData(8, "green white")]
    public void A_photo_stands_upright_however_the_camera_was_held(byte orientation, string upperCorners)
    {
        var photo = Quarters().ToJpeg(100);
        byte[] directory = [0, 1, 0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, orientation, 0, 0, 0, 0, 0, 0];
        // The 34 is the length of this block: 2 bytes for the length itself, 14 for the text and
        // 18 for the directory. It has to change with them.
        byte[] mark = [0xFF, 0xE1, 0, 34, .. "Exif\0\0MM\0*\0\0\0\u0008"u8, .. directory];
        photo = [.. photo[..2], .. mark, .. photo[2..]];

        foreach (var read in new[] { Texture.Decode(photo)!, Texture.DecodeSmall(photo, 20)! })
        {
            // Rows count from the bottom, so four fifths of the height is in the upper half; x and
            // 4 * x lie a fifth in from the left and right edges.
            var (x, y) = (read.Width / 5, read.Height * 4 / 5);
            Assert.Equal(upperCorners, $"{NameOf(read.GetPixel(x, y))} {NameOf(read.GetPixel(4 * x, y))}");
        }

        static string NameOf(Color color) =>
            AreAlike(Sketch.Red, color) ? "red" : AreAlike(Green, color) ? "green" : AreAlike(Blue, color) ? "blue" : "white";
    }

    [Fact]
    public void A_photo_becomes_small_and_a_damaged_one_nothing()
    {
        using var large = new Texture(3000, 1500);
        var photo = large.ToJpeg();
        var small = Texture.DecodeSmall(photo, 1000)!;
        // The longer side is brought down to the limit and the other follows, 3000 × 1500 to 1000
        // × 500. The smaller icon below is not enlarged, and as a PNG it keeps its transparency,
        // which JPEG cannot store.
        Assert.Equal((1000, 500), (small.Width, small.Height));
        Assert.True(small.IsOpaque);
        var icon = Texture.DecodeSmall(new Texture(40, 40).ToPng(), 1000)!;
        Assert.Equal(40, icon.Width);
        Assert.False(icon.IsOpaque);

        // Losing just the last two bytes, the end marker of a JPEG, is already enough for null
        // instead of a partly decoded picture.
        Assert.All([photo[..^2], photo[..^40], large.ToPng()[..^40], []], damaged =>
            Assert.Null(Texture.DecodeSmall(damaged, 1000)));
    }

    [Theory]
    [InlineData(1000, 0xFFFF0000)]
    [InlineData(400, 0xFF00FF00)]
    [InlineData(100, 0xFF0000FF)]
    public void A_window_ends_up_with_the_copy_that_fits_and_does_not_wait_for_a_huge_one(float side, uint expected)
    {
        // Holds back the full-size copy until Set is called. Each copy has its own colour, so the
        // pixel in the middle tells which one was drawn: red for 1000 pixels, green for 500, blue
        // for 250.
        using var decoder = new ManualResetEventSlim();
        var texture = Texture.Deferred("map", 1000, 1000,
            () => decoder.Wait(TimeSpan.FromMinutes(1)) ? Png(1000, Sketch.Red) : []);
        texture.AddReduction(() => Png(500, Sketch.Green));
        texture.AddReduction(() => Png(250, Sketch.Blue));
        sketch.Stage.Screen.Resize(1920, 1080);
        var units = side / sketch.Stage.Screen.PixelsPerUnit;
        sketch.Place(units, units).Add<Image>().Sprite = new Sprite("map", texture);
        using var window = new SKBitmap(1920, 1080);
        using var canvas = new SKCanvas(window);

        // At 1000 pixels only the held-back copy fits, so the smallest one has to show meanwhile.
        // At 400 and 100 a reduction is large enough, and the right colour is there in the first
        // frame.
        Assert.Equal(side == 1000 ? 0xFF0000FF : expected, Shown());
        decoder.Set();
        // Each check draws another frame, which is what lets the finished copy reach the window.
        Assert.True(SpinWait.SpinUntil(() => Shown() == expected, TimeSpan.FromMinutes(1)));

        uint Shown()
        {
            sketch.Renderer.Draw(canvas);
            return (uint)window.GetPixel(960, 540);
        }

        static byte[] Png(int pixels, Color color)
        {
            using var plain = new Texture(pixels, pixels);
            plain.Fill(color);
            return plain.ToPng();
        }
    }

    [Theory]
    [InlineData(0.7f)]
    [InlineData(-1.6f)]
    public void A_huge_picture_reaches_a_window_over_several_frames_without_holes_or_seams(float scale)
    {
        const int Side = 1400;
        using var drawing = SKSurface.Create(new SKImageInfo(Side, Side));
        using var paint = new SKPaint { Color = SKColors.Red, IsAntialias = true };
        drawing.Canvas.DrawCircle(700, 700, 640, paint);
        paint.Color = SKColors.Yellow;
        // The slanted lines cross the whole right part of the drawing, so pieces that do not meet
        // exactly would break them.
        for (var y = -Side; y < Side; y += 9)
            drawing.Canvas.DrawLine(500, y, Side, y + Side, paint);
        var texture = new Texture(drawing.Snapshot());
        using var small = new Texture(Side / 2, Side / 2);
        small.Fill(Sketch.Blue);
        texture.AddReduction(small.ToPng);
        sketch.Stage.Screen.Resize(1920, 1080);
        var node = sketch.Place(Side / sketch.Stage.Screen.PixelsPerUnit, Side / sketch.Stage.Screen.PixelsPerUnit);
        node.Add<Image>().Sprite = new Sprite("map", texture);
        node.SetScale(scale);
        using var window = new SKBitmap(1920, 1080);
        using var canvas = new SKCanvas(window);

        sketch.Renderer.Draw(canvas);
        Assert.Contains(SKColors.Red, window.Pixels);
        // After one frame some red has arrived, while the lower rows of the picture still show the
        // small blue copy. A negative scale turns the picture over, which brings those rows to the
        // top of the window.
        Assert.Equal(SKColors.Blue, window.GetPixel(960, scale > 0 ? 1000 : 40));
        for (var frame = 0; frame < 8; frame++)
            sketch.Renderer.Draw(canvas);

        using var whole = SKBitmap.FromImage(sketch.Renderer.Capture().Image);
        Assert.InRange(window.Bytes.Zip(whole.Bytes, (piecewise, atOnce) => Math.Abs(piecewise - atOnce)).Max(), 0, 40);
    }

    [Fact]
    public void A_still_goes_on_showing_a_large_picture_that_is_freed()
    {
        sketch.Stage.Screen.Resize(1920, 1080);
        using var window = new SKBitmap(1920, 1080);
        using var canvas = new SKCanvas(window);
        Take();
        GC.Collect();
        GC.WaitForPendingFinalizers();

        sketch.Renderer.Draw(canvas);

        Assert.Equal(SKColors.Red, window.GetPixel(960, 540));

        // Kept out of line so that no local of the test still refers to the texture or the node
        // when the garbage is collected.
        [MethodImpl(MethodImplOptions.NoInlining)]
        void Take()
        {
            var texture = new Texture(1400, 1400);
            texture.Fill(Sketch.Red);
            // This copy is never filled with red, so red in the middle at the end can only come
            // from the large picture.
            texture.AddReduction(new Texture(700, 700).ToPng);
            var node = sketch.Place(1400, 1400);
            node.Add<Image>().Sprite = new Sprite("map", texture);
            for (var frame = 0; frame < 8; frame++)
                sketch.Renderer.Draw(canvas);
            sketch.Canvas.AddChild("still").Add<Still>().Take(node);
            node.Destroy();
            sketch.Renderer.Draw(canvas);
            texture.Dispose();
        }
    }

    [Fact]
    public void Missing_and_unreadable_pictures_are_marked_and_named_once()
    {
        sketch.Place(40, 40).Add<Image>().Sprite = Sprite.Missing("kit/nothing");
        Sprite.Missing("kit/nothing");
        sketch.Place(parent: sketch.Canvas).Add<RawImage>().Texture = Texture.Deferred("kit/torn", 50, 50, () => [1, 2, 3]);
        // Brings the missing sprite of 40 units in front of the torn picture, which would
        // otherwise cover it; 12 units out lies on the former, 40 on the latter.
        sketch.Canvas[0].MoveToFront();

        sketch.AssertPixels("-12,12=#FF00FF -40,40=#FF00FF");
        // A second drawing must not warn again: the collection below allows exactly two entries,
        // although the missing name was also asked for twice.
        sketch.Renderer.Capture();
        Assert.Collection(sketch.Warnings,
            first => Assert.Contains("kit/nothing", first), next => Assert.Contains("kit/torn", next));
    }

    static Image Stretched(Image image)
    {
        image.Node.Stretch();
        return image;
    }

    static Image ButtonFace(Image image)
    {
        // Without a sprite the image is a plain rounded box. Its outline fills the outer 4 units,
        // so y = 48 is green, and the edge shows just above it at y = -45. In the fading case the
        // two must not mix: the face stays pure half red and the edge pure half blue.
        image.Sprite = null;
        image.Color = Red;
        image.Radius = 20;
        image.Edge = 10;
        image.EdgeColor = Blue;
        image.OutlineWidth = 4;
        image.OutlineColor = Green;
        return image;
    }

    /// <summary>Blue in a red border of 10 units, at two pixels to a unit.</summary>
    static Sprite Frame() =>
        new("frame", Paint(60, (x, y) => x is >= 20 and < 40 && y is >= 20 and < 40 ? Blue : Red), 2, new Insets(10));

    /// <summary>
    /// Returns the change instead of making it, so a table entry can hold it. The amount is a share
    /// of the width, height or full turn: 0.3 from the left ends at -50 + 30 = -20, and 0.625 from
    /// the top is 225 degrees, which ends between the points -10,-40 and -40,-10.
    /// </summary>
    static Action<Image> Fill(FillMethod method, FillOrigin origin, float amount, bool clockwise = true) => image =>
    {
        image.Type = ImageType.Filled;
        image.FillMethod = method;
        image.FillOrigin = origin;
        image.FillAmount = amount;
        image.FillClockwise = clockwise;
    };
}
