using System.Numerics;

namespace Vesk.Scene;

/// <summary>
/// The surface that a stage is shown on: its pixels, counted from the lower left, and how they relate to world units.
/// </summary>
public sealed class Screen
{
    const float PortraitShape = 9f / 16;

    static readonly Vector2 Standard = new(1920, 1080);

    readonly Node root;
    Vector2 reference = Standard;
    float? match;
    float? shownUprightWidth;

    internal Screen(Node root) => this.root = root;

    /// <summary>The size in pixels or in units has changed.</summary>
    public event Action? Resized;

    public static Screen Current => Stage.Current.Screen;

    public Vector2 WindowSize { get; private set; } = Standard;

    /// <summary>The part of the window that is used: all of it, or an upright strip in its middle.</summary>
    public Rect Viewport { get; private set; } = new(default, Standard);

    /// <summary>
    /// While this is set, the surface stands upright and is that wide. It turns in the next frame, and back at once.
    /// </summary>
    public float? UprightWidth
    {
        get;
        set
        {
            field = value;
            if (value is null)
                Follow();
        }
    }

    /// <summary>What lies beside an upright surface.</summary>
    public Color Surround { get; set; } = Color.Black;

    /// <summary>What is drawn now was laid out for another shape than it will have.</summary>
    public bool IsTurning => UprightWidth != shownUprightWidth;

    public Vector2 Size => Viewport.Size;

    public int Width => (int)Viewport.Width;

    public int Height => (int)Viewport.Height;

    /// <summary>Width by height.</summary>
    public float Ratio => Viewport.Width / Viewport.Height;

    public float PixelsPerUnit { get; private set; } = 1;

    public Vector2 ToWorld(Vector2 pixel) => (pixel - Size / 2) / PixelsPerUnit;

    public Vector2 ToPixels(Vector2 world) => world * PixelsPerUnit + Size / 2;

    public Rect ToPixels(Rect world) => Rect.Between(ToPixels(world.Min), ToPixels(world.Max));

    /// <summary>From a window's pixel, counted from the upper left.</summary>
    public Vector2 FromWindow(Vector2 point) => new Vector2(point.X, WindowSize.Y - point.Y) - Viewport.Min;

    public Vector2 ToWindow(Vector2 pixel) => new(pixel.X + Viewport.X, WindowSize.Y - pixel.Y - Viewport.Y);

    /// <summary>For the host: the window now has this many pixels.</summary>
    public void Resize(int width, int height)
    {
        WindowSize = new Vector2(Math.Max(1, width), Math.Max(1, height));
        Follow();
    }

    /// <summary>Keeps the reference's width (match 0) or height (1); without a match, whichever shows all of it.</summary>
    internal void SetScaling(Vector2 resolution, float? widthOrHeight)
    {
        reference = Vector2.Max(resolution, Vector2.One);
        match = widthOrHeight;
        Fit(Viewport);
    }

    internal void Follow()
    {
        shownUprightWidth = UprightWidth;
        var width = UprightWidth is not null ? Math.Min(WindowSize.X, MathF.Ceiling(WindowSize.Y * PortraitShape)) : WindowSize.X;
        Fit(new Rect(MathF.Floor((WindowSize.X - width) / 2), 0, width, WindowSize.Y));
    }

    void Fit(Rect viewport)
    {
        var scales = viewport.Size / reference;
        var scale = shownUprightWidth is { } uprightWidth ? viewport.Width / uprightWidth
            : match is { } share ? MathF.Pow(scales.X, 1 - share) * MathF.Pow(scales.Y, share)
            : Math.Min(scales.X, scales.Y);
        if (viewport == Viewport && scale == PixelsPerUnit)
            return;
        Viewport = viewport;
        PixelsPerUnit = scale;
        root.SizeDelta = Size / scale;
        if (Resized is not null)
            root.Stage.Guard(Resized);
    }
}
