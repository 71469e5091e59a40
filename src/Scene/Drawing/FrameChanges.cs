using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Vesk.Scene;

/// <summary>
/// Finds where a frame differs from the one before it. Each tile of the surface has a fingerprint of all calls that reach it,
/// with their clips and in their order, so nothing that is seen can change unnoticed.
/// </summary>
sealed class FrameChanges
{
    const int TileSide = 32;

    // Share of the corners' radius by which a rectangle has to be smaller on each side to have none of them.
    const float Roundness = 0.3f;

    // What is left over from rounding must not keep a picture from reaching the window's edge.
    const float Near = 0.01f;

    readonly List<SKRectI> places = [];
    readonly Stack<(ulong Fingerprint, SKRectI Box, SKRect Whole)> clips = [];
    SKSizeI surface;
    int columns;
    ulong[] shown = [];
    ulong[] next = [];

    // The last call that covers each tile.
    int[] grounds = [];

    /// <summary>Forgets the last frame, so that the next one differs everywhere.</summary>
    public void Forget() => surface = default;

    /// <summary>Forgets what was drawn around a pixel.</summary>
    public void Forget(int x, int y)
    {
        var tile = y / TileSide * columns + x / TileSide;
        if (tile < shown.Length)
            shown[tile] = ulong.MaxValue;
    }

    /// <summary>The rectangles that have to be drawn again. The list holds until the next call.</summary>
    /// <param name="seesHidden">What lies below an opaque call counts too.</param>
    public List<SKRectI> Find(DrawList list, SKSizeI size, bool seesHidden)
    {
        var isOther = size != surface;
        if (isOther)
            Resize(size);
        TakeFingerprints(list, seesHidden);
        places.Clear();
        if (isOther)
            places.Add(SKRectI.Create(size));
        else
            ListChangedTiles();
        (shown, next) = (next, shown);
        return places;
    }

    /// <summary>The first call of the frame that is seen in any of the places that were found.</summary>
    public int FirstSeen()
    {
        var first = int.MaxValue;
        foreach (var place in places)
        {
            for (var row = place.Top / TileSide; row <= (place.Bottom - 1) / TileSide; row++)
            {
                for (var column = place.Left / TileSide; column <= (place.Right - 1) / TileSide; column++)
                    first = Math.Min(first, grounds[row * columns + column]);
            }
        }
        return first;
    }

    void Resize(SKSizeI size)
    {
        surface = size;
        columns = (size.Width - 1) / TileSide + 1;
        var tiles = columns * ((size.Height - 1) / TileSide + 1);
        shown = new ulong[tiles];
        next = new ulong[tiles];
        grounds = new int[tiles];
    }

    void TakeFingerprints(DrawList list, bool seesHidden)
    {
        next.AsSpan().Clear();
        grounds.AsSpan().Clear();
        clips.Clear();
        var clip = (Fingerprint: 0UL, Box: SKRectI.Create(surface), Whole: SKRect.Create(surface.Width, surface.Height));
        var commands = list.Placed;
        for (var i = 0; i < commands.Length; i++)
        {
            ref var command = ref commands[i];
            if (command.Kind == DrawKind.Unclip)
            {
                clip = clips.Pop();
                continue;
            }
            command.Box = command.Kind == DrawKind.ClipOut ? clip.Box : BoxOf(command, clip.Box);
            var fingerprint = Mix(clip.Fingerprint, FingerprintOf(command));
            var whole = SKRect.Intersect(WholeOf(command), clip.Whole);
            if (command.Kind is DrawKind.Clip or DrawKind.ClipOut)
            {
                clips.Push(clip);
                clip = (fingerprint, command.Box, whole);
            }
            else if (command.Box.Width > 0)
            {
                if (!seesHidden)
                    Cover(whole, i);
                Mark(command.Box, fingerprint);
            }
        }
    }

    void Cover(in SKRect whole, int call)
    {
        var right = whole.Right > surface.Width - Near ? columns : (int)whole.Right / TileSide;
        var bottom = whole.Bottom > surface.Height - Near ? grounds.Length / columns : (int)whole.Bottom / TileSide;
        var left = (int)MathF.Ceiling((whole.Left - Near) / TileSide);
        for (var row = (int)MathF.Ceiling((whole.Top - Near) / TileSide); row < bottom && left < right; row++)
        {
            var first = row * columns + left;
            var count = right - left;
            next.AsSpan(first, count).Clear();
            grounds.AsSpan(first, count).Fill(call);
        }
    }

    void Mark(SKRectI box, ulong fingerprint)
    {
        for (var row = box.Top / TileSide; row <= (box.Bottom - 1) / TileSide; row++)
        {
            var first = row * columns + box.Left / TileSide;
            var last = row * columns + (box.Right - 1) / TileSide;
            foreach (ref var tile in next.AsSpan(first..(last + 1)))
                tile = Mix(tile, fingerprint);
        }
    }

    /// <summary>Changed tiles that touch in a row become one rectangle, and so do equal rectangles in rows that touch.</summary>
    void ListChangedTiles()
    {
        for (var tile = 0; tile < next.Length; tile++)
        {
            if (next[tile] == shown[tile])
                continue;
            var first = tile;
            while ((tile + 1) % columns != 0 && next[tile + 1] != shown[tile + 1])
                tile++;
            Add(new SKRectI(first % columns, first / columns, tile % columns + 1, first / columns + 1));
        }
        if (places.Count == 0)
            return;

        // Skia cuts shapes to the box around all places, and then rounds their edges another way. So that box is the surface.
        places.Add(SKRectI.Create(1, 1));
        places.Add(SKRectI.Create(surface.Width - 1, surface.Height - 1, 1, 1));
    }

    void Add(SKRectI tiles)
    {
        var place = SKRectI.Intersect(SKRectI.Create(surface),
            new SKRectI(tiles.Left * TileSide, tiles.Top * TileSide, tiles.Right * TileSide, tiles.Bottom * TileSide));
        foreach (ref var above in CollectionsMarshal.AsSpan(places))
        {
            if (above.Bottom == place.Top && above.Left == place.Left && above.Right == place.Right)
            {
                above.Bottom = place.Bottom;
                return;
            }
        }
        places.Add(place);
    }

    /// <summary>The pixels that a call may touch, or that a clip leaves.</summary>
    static SKRectI BoxOf(in DrawCommand command, SKRectI outer)
    {
        var extent = command.Content switch
        {
            SKPath path => path.Bounds,
            SKTextBlob text => text.Bounds,
            SKPicture recording => recording.CullRect,
            _ => command.Target.Standardized,
        };
        // Smoothed edges reach into the next pixel.
        var touched = new Rect(extent.Left, extent.Top, extent.Width, extent.Height).Grow(command.Stroke / 2)
            .Transform(command.Matrix.ToNumerics()).Grow(1)
            .Intersect(new Rect(outer.Left, outer.Top, outer.Width, outer.Height));
        return touched.IsEmpty ? SKRectI.Empty : new SKRectI(
            (int)touched.Left, (int)touched.Bottom, (int)MathF.Ceiling(touched.Right), (int)MathF.Ceiling(touched.Top));
    }

    /// <summary>The pixels that a call covers without any gap, or that a clip leaves as they are.</summary>
    static SKRect WholeOf(in DrawCommand command)
    {
        var isWhole = command.Kind switch
        {
            DrawKind.Clip => command.Content is null,
            DrawKind.Box => command is { Content: null, Stroke: 0, Color.Alpha: 255 },
            DrawKind.Picture or DrawKind.Patch =>
                command is { Color.Alpha: 255, Content: SKImage { AlphaType: SKAlphaType.Opaque } },
            _ => false,
        };
        var matrix = command.Matrix;
        var corner = command.Radius;
        return isWhole && matrix.SkewX == 0 && matrix.SkewY == 0
            ? matrix.MapRect(SKRect.Inflate(command.Target, -corner.Width * Roundness, -corner.Height * Roundness))
            : SKRect.Empty;
    }

    static ulong FingerprintOf(in DrawCommand command)
    {
        var hash = Mix(0, command.Matrix);
        hash = Mix(hash, (command.Target, command.Source, command.Centre, command.Radius));
        hash = Mix(hash, ((int)command.Kind, command.Antialias ? 1 : 0, command.Stroke, (uint)command.Color));
        return Mix(Mix(hash, IdentityOf(command.Tint)), IdentityOf(command.Content));
    }

    // What is drawn never changes itself. The address alone would not do: the next picture of a video often takes the last one's.
    static (nint, long) IdentityOf(SKObject? content) => (content?.Handle ?? 0, RuntimeHelpers.GetHashCode(content));

    static ulong Mix<T>(ulong hash, in T value) where T : unmanaged
    {
        foreach (var word in MemoryMarshal.Cast<T, uint>(new ReadOnlySpan<T>(in value)))
            hash = BitOperations.RotateLeft((hash ^ word) * 0x9E3779B97F4A7C15, 29);
        return hash;
    }
}
