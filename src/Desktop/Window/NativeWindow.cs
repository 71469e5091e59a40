using System.Numerics;
using SkiaSharp;

namespace Vesk.Desktop;

/// <summary>The system's window and its surface, which is made anew when it is lost.</summary>
public sealed unsafe class NativeWindow : IDisposable
{
    const SDL_WindowFlags Flags = SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
    const float ShareOfDesktop = 0.85f;

    // A driver that loses this many contexts in a row is given up.
    const int MostLosses = 3;

    static readonly Vector2 Shape = new(16, 9);

    IWindowSurface? surface;
    int losses;
    bool gaveUpGl;

    /// <param name="size">Without one, the window takes most of the desktop.</param>
    /// <exception cref="WindowException">There is no display.</exception>
    public NativeWindow(string title, (int Width, int Height)? size = null)
    {
        StartVideo(title);
        var (width, height) = size ?? ComfortableSize();
        GlSurface.AskForFormat();
        Handle = SDL_CreateWindow(title, width, height, Flags | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        if (Handle is null)
            Handle = SDL_CreateWindow(title, width, height, Flags);
        if (Handle is null)
            throw new WindowException($"No window can be opened: {SDL_GetError()}");
        SDL_SetWindowMinimumSize(Handle, 640, 360);
    }

    public (int Width, int Height) PixelSize
    {
        get
        {
            int width, height;
            SDL_GetWindowSizeInPixels(Handle, &width, &height);
            return (Math.Max(1, width), Math.Max(1, height));
        }
    }

    public bool FullScreen
    {
        get => (SDL_GetWindowFlags(Handle) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
        set => SDL_SetWindowFullscreen(Handle, value);
    }

    internal SDL_Window* Handle { get; }

    /// <summary>Pixels for each unit in which the system gives pointer positions.</summary>
    internal float PixelDensity => SDL_GetWindowPixelDensity(Handle);

    /// <summary>
    /// Draws and shows one frame, or of it the places that the drawing names. One that meets a lost surface is dropped.
    /// </summary>
    public void Show(Func<SKCanvas, IReadOnlyList<SKRectI>> draw)
    {
        var (width, height) = PixelSize;
        surface ??= CreateSurface();
        var canvas = surface.Begin(width, height);
        var places = canvas is null ? [] : draw(canvas);
        if (canvas is not null && (places.Count == 0 || surface.Present(places)))
            losses = 0;
        else
            LoseSurface();
    }

    /// <summary>Fills the window until there is a frame to show.</summary>
    public void Fill(Color color) => Show(canvas =>
    {
        canvas.Clear(color.ToSkia());
        return [canvas.DeviceClipBounds];
    });

    /// <summary>Gives the surface up; pictures are kept in memory and reach the next one by themselves.</summary>
    public void LoseSurface()
    {
        losses++;
        surface?.Dispose();
        surface = null;
    }

    public void Raise()
    {
        if ((SDL_GetWindowFlags(Handle) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0)
            SDL_RestoreWindow(Handle);
        SDL_RaiseWindow(Handle);
    }

    public void SetIcon(Texture icon)
    {
        using var bitmap = new SKBitmap(icon.Width, icon.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        icon.Image.ReadPixels(bitmap.Info, bitmap.GetPixels());
        var pixels = SDL_CreateSurfaceFrom(icon.Width, icon.Height, SDL_PIXELFORMAT_RGBA32, bitmap.GetPixels(), bitmap.RowBytes);
        SDL_SetWindowIcon(Handle, pixels);
        SDL_DestroySurface(pixels);
    }

    public void Dispose()
    {
        surface?.Dispose();
        SDL_DestroyWindow(Handle);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    static void StartVideo(string title)
    {
        // Desktops call a program without a menu entry by its window's class, which is this identifier.
        SDL_SetAppMetadata(title, (string?)null, title);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        SDL_SetHint(SDL_HINT_FORCE_RAISEWINDOW, "1");

        // Meant for games: KDE would show its whole desktop without shadows and transparency as long as the window is open.
        SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");

        // Left to itself, SDL would fall back on drivers that show nothing.
        var drivers = Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") is null ? "x11" : "wayland,x11";
        if (OperatingSystem.IsLinux() && SDL_GetHint(SDL_HINT_VIDEO_DRIVER) is null)
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, drivers);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
            throw new WindowException("There is no display to open a window on. Start from a desktop, or under xvfb-run.");
    }

    static (int, int) ComfortableSize()
    {
        SDL_Rect desktop;
        var isKnown = SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &desktop);
        var room = isKnown ? new Vector2(desktop.w, desktop.h) : new(1600, 900);
        var steps = room * ShareOfDesktop / Shape;
        var size = Shape * MathF.Floor(Math.Min(steps.X, steps.Y));
        return ((int)size.X, (int)size.Y);
    }

    IWindowSurface CreateSurface()
    {
        if (!gaveUpGl && losses < MostLosses && GlSurface.TryCreate(Handle) is { } gl)
            return gl;
        if (!gaveUpGl)
        {
            Console.Error.WriteLine(
                "No graphics card draws here. If there is one, OpenGL is missing: on Debian, the package libgl1.");
        }
        gaveUpGl = true;
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        return new SoftwareSurface(Handle);
    }
}
