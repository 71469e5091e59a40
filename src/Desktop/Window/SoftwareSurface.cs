/*
 * Lets Skia draw into the memory of an SDL surface, so that no copy is needed between the two.
 * Begin gives the canvas for that memory and Present then copies the changed places to the
 * window's own surface. The memory outlives the frame, so places that did not change keep what was
 * drawn before.
 */
using SkiaSharp;

namespace Vesk.Desktop;

/// <summary>Draws in memory and copies that to the window, for machines without a graphics card.</summary>
sealed unsafe class SoftwareSurface(SDL_Window* window) : IWindowSurface
{
    SKSurface? surface;
    SDL_Surface* pixels;

    public SKCanvas? Begin(int width, int height)
    {
        if (pixels is null || pixels->w != width || pixels->h != height)
        {
            // Frees the old pair first; if the new pixels cannot be made, both stay null and the
            // next call tries again.
            Dispose();
            pixels = SDL_CreateSurface(width, height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
            if (pixels is not null)
                surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Bgra8888), pixels->pixels, pixels->pitch);
        }
        return surface?.Canvas;
    }

    public bool Present(IReadOnlyList<SKRectI> places)
    {
        var shown = SDL_GetWindowSurface(window);
        var areas = new SDL_Rect[places.Count];
        for (var i = 0; i < areas.Length; i++)
        {
            var area = new SDL_Rect { x = places[i].Left, y = places[i].Top, w = places[i].Width, h = places[i].Height };
            areas[i] = area;
            if (!SDL_BlitSurface(pixels, &area, shown, &area))
                return false;
        }
        fixed (SDL_Rect* first = areas)
            return SDL_UpdateWindowSurfaceRects(window, first, areas.Length);
    }

    public void Dispose()
    {
        // The Skia surface goes first, as it points into the memory of the pixels.
        surface?.Dispose();
        surface = null;
        SDL_DestroySurface(pixels);
        pixels = null;
    }
}
