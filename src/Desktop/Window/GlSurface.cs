using System.Runtime.InteropServices;
using SkiaSharp;

namespace Vesk.Desktop;

/// <summary>Draws with OpenGL straight into the window.</summary>
sealed unsafe class GlSurface : IWindowSurface
{
    const int StencilBits = 8;
    const uint Rgba8 = 0x8058;
    const uint RendererName = 0x1F01;
    const long TextureMemory = 512 << 20;

    static readonly string[] SoftwareRenderers = ["llvmpipe", "softpipe", "SwiftShader", "GDI Generic", "Apple Software"];

    readonly SDL_Window* window;
    readonly SDL_GLContextState* gl;
    readonly GRContext context;
    GRBackendRenderTarget? target;
    SKSurface? surface;

    GlSurface(SDL_Window* window, SDL_GLContextState* gl, GRContext context)
    {
        this.window = window;
        this.gl = gl;
        this.context = context;
        context.SetResourceCacheLimit(TextureMemory);
    }

    /// <summary>Has to be called before the window is made.</summary>
    public static void AskForFormat()
    {
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, StencilBits);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_ALPHA_SIZE, 0);
    }

    /// <summary>Null without a graphics card that OpenGL can use.</summary>
    public static GlSurface? TryCreate(SDL_Window* window)
    {
        var gl = SDL_GL_CreateContext(window);
        if (gl is null)
            return null;

        if (IsSoftware())
        {
            SDL_GL_DestroyContext(gl);
            return null;
        }

        // GLX answers every name, also those of EGL, and Skia would crash in calling them.
        using var functions = GRGlInterface.CreateOpenGl(name => name.StartsWith("egl") ? 0 : SDL_GL_GetProcAddress(name));
        if (functions is null || GRContext.CreateGl(functions) is not { } context)
        {
            SDL_GL_DestroyContext(gl);
            return null;
        }
        SDL_GL_SetSwapInterval(1);
        return new GlSurface(window, gl, context);
    }

    public SKCanvas? Begin(int width, int height)
    {
        if (context.IsAbandoned)
            return null;
        if (target is null || target.Width != width || target.Height != height)
        {
            DropTarget();
            target = new GRBackendRenderTarget(width, height, 0, StencilBits, new GRGlFramebufferInfo(0, Rgba8));
            surface = SKSurface.Create(context, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        }
        return surface?.Canvas;
    }

    public bool Present(IReadOnlyList<SKRectI> places)
    {
        context.Flush();
        return SDL_GL_SwapWindow(window);
    }

    public void Dispose()
    {
        // The context may be the one that was lost, so Skia must not call it again; destroying it frees all it holds.
        context.AbandonContext();
        DropTarget();
        context.Dispose();
        SDL_GL_DestroyContext(gl);
    }

    /// <summary>Whether the processor stands in for a graphics card; it is quicker when it draws itself.</summary>
    static bool IsSoftware()
    {
        var getString = (delegate* unmanaged<uint, byte*>)SDL_GL_GetProcAddress("glGetString");
        var name = getString is null ? null : Marshal.PtrToStringUTF8((nint)getString(RendererName));
        return name is null || Array.Exists(SoftwareRenderers, name.Contains);
    }

    void DropTarget()
    {
        surface?.Dispose();
        target?.Dispose();
    }
}
