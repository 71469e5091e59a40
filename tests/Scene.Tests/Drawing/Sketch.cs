/*
 * Sets up a small stage whose canvas maps one unit to one pixel, so tests can work out positions
 * by hand. Tests put nodes on the canvas, then have the frame drawn and read back, either point by
 * point or as the box around the ink. What the stage reports on the way gathers in two lists that
 * tests can inspect.
 */
using System.Numerics;

namespace Vesk.Scene.Tests.Drawing;

/// <summary>A black screen of 200 × 200 pixels, one to a unit, and short ways to put things on it and read it back.</summary>
public sealed class Sketch
{
    public static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1);

    static readonly Dictionary<string, Color> Named = new()
    {
        ["red"] = Red, ["green"] = Green, ["blue"] = Blue, ["white"] = Color.White, ["black"] = Color.Black,
    };

    /// <summary>
    /// The handlers come first, so failures and warnings raised while the canvas is built are
    /// collected too.
    /// </summary>
    public Sketch()
    {
        Stage.Failed += (_, failure) => Failures.Add(failure);
        Stage.Warned += Warnings.Add;
        Stage.Screen.Resize(200, 200);
        Canvas = Stage.Root.AddChild("Canvas");
        Canvas.Add<Canvas>();
        Canvas.Add<CanvasScaler>(scaler => scaler.ReferenceResolution = new Vector2(200));
    }

    /// <summary>
    /// The fixed seed makes random draws repeat from run to run.
    /// </summary>
    public Stage Stage { get; } = new(random: new Random(1));

    public Node Canvas { get; }

    /// <summary>
    /// AssertPixels checks that this is empty; InkBounds does not, so its callers must look
    /// themselves.
    /// </summary>
    public List<Exception> Failures { get; } = [];

    public List<string> Warnings { get; } = [];

    public Renderer Renderer => Stage.Shared<Renderer>();

    /// <summary>40 × 40 pixels: red and green above, blue and white below.</summary>
    public static Texture Quarters() => Paint(40, (x, y) => y >= 20 ? x < 20 ? Red : Green : x < 20 ? Blue : Color.White);

    /// <summary>
    /// Pixels run row by row from the bottom: with side 40, index 805 is x 5, y 20, which Quarters
    /// paints red.
    /// </summary>
    public static Texture Paint(int side, Func<int, int, Color> colorAt)
    {
        var texture = new Texture(side, side);
        texture.SetPixels([.. Enumerable.Range(0, side * side).Select(i => colorAt(i % side, i / side))]);
        return texture;
    }

    /// <summary>
    /// The limit holds for all channels together: one may be off by 0.03, but two off by 0.03 give
    /// 0.042 and fail.
    /// </summary>
    public static bool AreAlike(Color a, Color b) => Vector4.Distance(a.ToVector(), b.ToVector()) < 0.04f;

    public Node Place(float width = 100, float height = 100, Node? parent = null, string name = "node")
    {
        var node = (parent ?? Canvas).AddChild(name);
        node.Size = new Vector2(width, height);
        return node;
    }

    public Image Box(Color color, Node? parent = null, string name = "box", float side = 100) =>
        Place(side, side, parent, name).Add<Image>(image => image.Color = color);

    /// <summary>Checks a list like "0,0=red 40,-10=#800000" of world points against the drawn frame.</summary>
    public void AssertPixels(string expected)
    {
        var frame = Renderer.Capture();
        // Checked after the capture, so an exception thrown while drawing is reported instead of
        // the wrong pixel it caused.
        Assert.Empty(Failures);
        // "40,-10=#800000" becomes "40", "-10" and "#800000". Entries are parted by exactly one
        // space, as an empty entry cannot be parsed.
        foreach (var parts in expected.Split(' ').Select(entry => entry.Split(',', '=')))
        {
            var pixel = Stage.Screen.ToPixels(new Vector2(int.Parse(parts[0]), int.Parse(parts[1])));
            var seen = frame.GetPixel((int)pixel.X, (int)pixel.Y);
            var wanted = Named.TryGetValue(parts[2], out var named) ? named : Color.Parse(parts[2]);
            Assert.True(AreAlike(wanted, seen), $"{parts[0]},{parts[1]} is {seen}, not {parts[2]}");
        }
    }

    /// <summary>The box, in world units, around all pixels of a colour, or without one around all that are not black.</summary>
    public Rect InkBounds(Color? color = null)
    {
        var frame = Renderer.Capture();
        var points = frame.GetPixels().Index()
            .Where(pixel => color is { } wanted ? AreAlike(pixel.Item, wanted) : !AreAlike(pixel.Item, Color.Black))
            .Select(pixel => Stage.Screen.ToWorld(new Vector2(pixel.Index % frame.Width, pixel.Index / frame.Width)))
            .ToList();
        // The added one makes a single pixel a box of 1 × 1 instead of an empty one. No matching
        // pixel gives the default Rect.
        return points.Count == 0
            ? default
            : Rect.Between(points.Aggregate(Vector2.Min), points.Aggregate(Vector2.Max) + Vector2.One);
    }
}
