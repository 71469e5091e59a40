using SkiaSharp;

namespace Vesk.Desktop;

/// <summary>Where a window's frames are drawn.</summary>
public interface IWindowSurface : IDisposable
{
    /// <summary>The canvas for the next frame; null when the surface is lost and a new one has to be made.</summary>
    SKCanvas? Begin(int width, int height);

    /// <summary>Shows what was drawn in these places; false when the surface is lost.</summary>
    bool Present(IReadOnlyList<SKRectI> places);
}
