using SkiaSharp;

namespace Vesk.Scene;

public enum DrawKind : byte
{
    /// <summary>The image in Content, stretched over Target.</summary>
    Picture,

    /// <summary>The pixels Source of the image in Content, stretched over Target.</summary>
    Patch,

    /// <summary>The image in Content over Target, of which only Centre stretches.</summary>
    NineSlice,

    /// <summary>Target with rounded corners, in Color or with the shader in Content.</summary>
    Box,

    /// <summary>From the first corner of Target to the opposite one.</summary>
    Line,

    Path,
    Text,

    /// <summary>The recorded calls in Content.</summary>
    Recording,

    /// <summary>Until the matching Unclip, keeps to the path in Content or else to the rounded Target.</summary>
    Clip,

    /// <summary>Until the matching Unclip, keeps out of the rounded Target.</summary>
    ClipOut,

    Unclip,
}

/// <summary>One canvas call of a frame, with all that it needs.</summary>
public struct DrawCommand
{
    public DrawKind Kind;
    public bool Antialias;
    public SKMatrix Matrix;
    public SKRect Target;
    public SKRect Source;
    public SKRectI Centre;
    public SKSize Radius;

    /// <summary>The width of the pen; 0 fills.</summary>
    public float Stroke;

    public SKColor Color;

    /// <summary>
    /// The pixels that it may touch, or to which it clips; known once <see cref="FrameChanges"/> has seen the frame.
    /// </summary>
    internal SKRectI Box;

    public SKColorFilter? Tint;
    public SKObject? Content;
}
