using SkiaSharp;

namespace Vesk.Desktop;

/// <summary>Draws in memory and copies that to the window, for machines without OpenGL.</summary>
sealed unsafe class SoftwareSurface(SDL_Window* window) : IWindowSurface
{
    SKSurface? surface;
    SDL_Surface* pixels;

    public SKCanvas? Begin(int width, int height)
    {
        if (pixels is null || pixels->w != width || pixels->h != height)
        {
            Dispose();
            pixels = SDL_CreateSurface(width, height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
            if (pixels is not null)
                surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Bgra8888), pixels->pixels, pixels->pitch);
        }
        return surface?.Canvas;
    }

    public bool Present() => SDL_BlitSurface(pixels, null, SDL_GetWindowSurface(window), null) && SDL_UpdateWindowSurface(window);

    public void Dispose()
    {
        surface?.Dispose();
        surface = null;
        SDL_DestroySurface(pixels);
        pixels = null;
    }
}
