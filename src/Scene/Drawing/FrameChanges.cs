using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Vesk.Scene;

/// <summary>
/// Finds where a frame differs from the one before it. Each tile of the surface has a fingerprint of all calls that reach it,
/// with their clips and in their order, so nothing that is drawn can change unnoticed.
/// </summary>
sealed class FrameChanges
{
    const int TileSide = 32;

    readonly List<SKRectI> places = [];
    readonly Stack<(ulong Fingerprint, SKRectI Box)> clips = [];
    SKSizeI surface;
    int columns;
    ulong[] shown = [];
    ulong[] next = [];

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
    public List<SKRectI> Find(DrawList list, SKSizeI size)
    {
        var isOther = size != surface;
        if (isOther)
            Resize(size);
        TakeFingerprints(list);
        places.Clear();
        if (isOther)
            places.Add(SKRectI.Create(size));
        else
            ListChangedTiles();
        (shown, next) = (next, shown);
        return places;
    }

    void Resize(SKSizeI size)
    {
        surface = size;
        columns = (size.Width - 1) / TileSide + 1;
        var tiles = columns * ((size.Height - 1) / TileSide + 1);
        (shown, next) = (new ulong[tiles], new ulong[tiles]);
    }

    void TakeFingerprints(DrawList list)
    {
        next.AsSpan().Clear();
        clips.Clear();
        var clip = (Fingerprint: 0UL, Box: SKRectI.Create(surface));
        foreach (ref var command in list.Placed)
        {
            if (command.Kind == DrawKind.Unclip)
            {
                clip = clips.Pop();
                continue;
            }
            command.Box = command.Kind == DrawKind.ClipOut ? clip.Box : BoxOf(command, clip.Box);
            var fingerprint = Mix(clip.Fingerprint, FingerprintOf(command));
            if (command.Kind is DrawKind.Clip or DrawKind.ClipOut)
            {
                clips.Push(clip);
                clip = (fingerprint, command.Box);
            }
            else if (command.Box.Width > 0)
            {
                Mark(command.Box, fingerprint);
            }
        }
    }

    void Mark(SKRectI box, ulong fingerprint)
    {
        for (var row = box.Top / TileSide; row <= (box.Bottom - 1) / TileSide; row++)
        {
            var (first, last) = (row * columns + box.Left / TileSide, row * columns + (box.Right - 1) / TileSide);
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
