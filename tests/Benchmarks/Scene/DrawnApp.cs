using System.Diagnostics;
using SkiaSharp;
using Vesk.Desktop;
using Vesk.Drive;
using Vesk.Pack;
using Vesk.Scene;

namespace Vesk.Benchmarks;

/// <summary>The real app, drawn at 1920 × 1080 with whatever draws its window.</summary>
public sealed class DrawnApp
{
    readonly SKSurface surface;

    DrawnApp(Driver app, SKSurface surface) => (App, this.surface) = (app, surface);

    public Driver App { get; }

    double FrameTime => 1.0 / App.Stage.TargetFrameRate;

    public static void Show(Action<DrawnApp> measure)
    {
        if (ContentPacker.Pack(PackOptions.OfCheckout()).Errors is [var error, ..])
            throw new InvalidDataException(error);
        using var display = new Display();
        using var window = new NativeWindow("Benchmark", (640, 360));
        window.Show(canvas =>
        {
            var format = new SKImageInfo(1920, 1080);
            using var surface = canvas.Context is { } gpu ? SKSurface.Create(gpu, false, format) : SKSurface.Create(format);
            using var app = new Driver();
            measure(new DrawnApp(app, surface));
        });
    }

    public void Draw()
    {
        App.Stage.Shared<Renderer>().Draw(surface.Canvas);
        surface.Flush(submit: true, synchronous: true);
    }

    public void Frame()
    {
        App.Stage.Step(FrameTime);
        Draw();
    }

    /// <summary>
    /// What frames cost above their pixels while something moves. Without a graphics card the pixels cost more than a frame whoever
    /// asks for them, so a replay of each frame is taken off.
    /// </summary>
    public List<FrameCost> ReportFrames(string name, Report report, int frames, Action<int> move)
    {
        var renderer = App.Stage.Shared<Renderer>();
        var costs = new List<FrameCost>(frames);
        for (var frame = 0; frame < frames; frame++)
        {
            var bytes = GC.GetAllocatedBytesForCurrentThread();
            var watch = Stopwatch.StartNew();
            move(frame);
            Frame();
            var whole = watch.Elapsed.TotalMilliseconds;
            bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
            surface.Canvas.Clear(SKColors.Black);
            renderer.DrawList.Replay(surface.Canvas);
            surface.Flush(submit: true, synchronous: true);
            costs.Add(new FrameCost(whole, watch.Elapsed.TotalMilliseconds - whole, bytes));
        }
        var own = costs.Select(cost => cost.Whole - cost.Pixels).Order().ToList();
        Console.Error.WriteLine($"# {name}: {costs.Average(cost => cost.Whole):0.0} ms a frame, of which pixels "
            + $"{costs.Average(cost => cost.Pixels):0.0}; at worst {own[^1]:0.0} ms above them");
        report.AtMost($"{name}.own-ms.median", own[frames / 2], 1000 * FrameTime / 4);
        report.AtMost($"{name}.own-ms.p95", own[frames * 95 / 100], 1000 * FrameTime);
        return costs;
    }
}

/// <param name="Whole">Milliseconds.</param>
/// <param name="Pixels">Those of them that the pixels take.</param>
public readonly record struct FrameCost(double Whole, double Pixels, long Bytes);
