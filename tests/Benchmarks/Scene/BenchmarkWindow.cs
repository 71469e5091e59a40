/*
 * Hands a benchmark a 1920 by 1080 surface inside a native window's draw callback, on the GPU when
 * the window's canvas has a context and in memory otherwise. The display comes before the window,
 * which needs one to open, and goes after it.
 */
using System.Diagnostics;
using SkiaSharp;
using Vesk.Desktop;

namespace Vesk.Benchmarks;

/// <summary>1920 × 1080 pixels, drawn by whatever draws the app's window.</summary>
sealed class BenchmarkWindow : IDisposable
{
    readonly Display display = new();
    readonly NativeWindow window = new("Benchmark", (640, 360));

    /// <summary>Milliseconds until all of it is drawn.</summary>
    public static double Time(SKSurface surface, Action draw)
    {
        var start = Stopwatch.GetTimestamp();
        draw();
        // A synchronous flush waits for the GPU; without it only the recording of commands would
        // be timed.
        surface.Flush(submit: true, synchronous: true);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    public void Show(Action<SKSurface> measure) => window.Show(canvas =>
    {
        var format = new SKImageInfo(1920, 1080);
        using var surface = canvas.Context is { } gpu ? SKSurface.Create(gpu, false, format) : SKSurface.Create(format);
        measure(surface);
        return [];
    });

    public void Dispose()
    {
        window.Dispose();
        display.Dispose();
    }
}
