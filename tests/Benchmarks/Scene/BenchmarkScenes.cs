/*
 * Builds three synthetic scenes under a stage's root: masked lanes of gliding notes, a large
 * gliding map and a full-size picture that changes each frame. Place creates the nodes, Scatter
 * spreads them with the stage's own random source, and Disc paints their sprites. Once built, the
 * scenes keep moving through the Update of the components Glide and Flicker, so each frame has
 * changes to work on.
 */
using System.Numerics;
using SkiaSharp;
using Vesk.Scene;

namespace Vesk.Benchmarks;

/// <summary>Scenes with as much in them as the app's two heaviest screens.</summary>
static class BenchmarkScenes
{
    public static readonly Vector2 MapSize = new(14000, 4500);

    static readonly Color[] Tints =
        [Color.White, Color.White, Color.Rgb(0x57D5C8), Color.White, Color.White, Color.Rgb(0xFF5533)];

    /// <summary>350 moving sprites, 100 of them with a short text, in three masked lanes.</summary>
    public static void Practice(Stage stage)
    {
        var block = Disc(144, 2);
        // The lanes lie at y = -350, 0 and 350 and are 330 high, which leaves gaps of 20.
        var lanes = Enumerable.Range(-1, 3)
            .Select(lane => Place(stage.Root, new Vector2(0, lane * 350), new Vector2(1880, 330)))
            .ToList();
        // Just the lane at 350 gets rounded corners; the other two have a radius of 0.
        lanes.ForEach(lane => lane.Add<Mask>().Radius = lane.Y > 0 ? 40 : 0);
        for (var i = 0; i < 350; i++)
        {
            // With three lanes and six tints in turn, both coloured tints (i % 6 = 2 or 5) fall
            // into the last lane.
            var note = Place(lanes[i % 3], Scatter(stage, new Vector2(1800, 260)), block.Size);
            note.Add<Image>(image =>
            {
                image.Sprite = block;
                image.Color = Tints[i % Tints.Length];
            });
            note.Add<Glide>(glide =>
            {
                glide.Speed = 300;
                glide.Range = 1800;
            });
            if (i < 100)
            {
                Place(note, default, block.Size)
                    .Add<Text>(text =>
                    {
                        text.Value = $"{i % 12}品";
                        text.Align = TextAnchor.MiddleCenter;
                    });
            }
        }
    }

    /// <summary>600 pictures on a panning map; about a tenth of them are in view.</summary>
    public static void Map(Stage stage)
    {
        // Twelve sizes, from 240 to 460 pixels. As 12 is a multiple of the six tints, each picture
        // keeps one tint.
        var pictures = Enumerable.Range(0, 12).Select(kind => Disc(240 + 20 * kind, 1)).ToList();
        var map = Place(stage.Root, default, MapSize);
        map.SetScale(0.66f);
        map.Add<Glide>(glide =>
        {
            glide.Speed = 400;
            glide.Range = 4000;
        });
        for (var i = 0; i < 600; i++)
        {
            var picture = pictures[i % pictures.Count];
            Place(map, Scatter(stage, MapSize), picture.Size)
                .Add<Image>(image =>
                {
                    image.Sprite = picture;
                    image.Color = Tints[i % Tints.Length];
                });
        }
    }

    /// <summary>A picture over everything, another one in each frame.</summary>
    public static void Clip(Stage stage) => Place(stage.Root, default, stage.Root.Size).Add<RawImage>().Node.Add<Flicker>();

    /// <summary>
    /// Positions are relative to the middle: a width of 1800 gives x from -900 up to 900.
    /// </summary>
    static Vector2 Scatter(Stage stage, Vector2 area) =>
        area * new Vector2(stage.Random.NextSingle(), stage.Random.NextSingle()) - area / 2;

    static Node Place(Node parent, Vector2 at, Vector2 size)
    {
        var node = parent.AddChild("node");
        node.AnchoredPosition = at;
        node.Size = size;
        return node;
    }

    static Sprite Disc(int pixels, float pixelsPerUnit)
    {
        var texture = new Texture(pixels, pixels);
        var middle = new Vector2(pixels / 2f);
        // Alpha is the distance in pixels inwards from the rim. At 144 pixels it is 72 in the
        // middle, 0 at the rim and negative in the corners, so only the last pixel is partly
        // transparent.
        texture.SetPixels([.. Enumerable.Range(0, pixels * pixels)
            .Select(i => Color.White.WithAlpha(middle.X - Vector2.Distance(new Vector2(i % pixels, i / pixels), middle)))]);
        return new Sprite("disc", Texture.Decode(texture.ToPng())!, pixelsPerUnit);
    }

    /// <summary>
    /// Moves its node left and, once past -Range / 2, puts it a whole Range further right, so the
    /// spacing between nodes is kept. With Speed 300 and Range 1800, a node at -902 goes to 893 in
    /// a frame of 1/60 second.
    /// </summary>
    sealed class Glide : Component
    {
        public float Speed { get; set; }

        public float Range { get; set; }

        protected override void Update() => Node.X += (Node.X < -Range / 2 ? Range : 0) - Speed * Clock.DeltaTime;
    }

    /// <summary>
    /// Swaps two opaque pictures by the parity of the frame number, so consecutive frames never
    /// show the same one. Its node must already have a RawImage.
    /// </summary>
    sealed class Flicker : Component
    {
        readonly Texture[] pictures = [Plain(SKColors.SandyBrown), Plain(SKColors.SkyBlue)];

        protected override void Update() => Node.Require<RawImage>().Texture = pictures[Clock.Frame % 2];

        static Texture Plain(SKColor color)
        {
            using var surface = SKSurface.Create(new SKImageInfo(1920, 1080, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
            surface.Canvas.Clear(color);
            // The snapshot stays valid after the surface is disposed on return.
            return new Texture(surface.Snapshot());
        }
    }
}
