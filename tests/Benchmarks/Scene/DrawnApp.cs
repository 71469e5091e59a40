using System.Diagnostics;
using SkiaSharp;
using Vesk.App.Framework;
using Vesk.Drive;
using Vesk.Pack;
using Vesk.Scene;

namespace Vesk.Benchmarks;

/// <summary>The real app on a <see cref="BenchmarkWindow"/>.</summary>
public sealed class DrawnApp
{
    readonly SKSurface surface;

    DrawnApp(Driver app, SKSurface surface)
    {
        App = app;
        this.surface = surface;
    }

    public Driver App { get; }

    double FrameTime => 1.0 / App.Stage.TargetFrameRate;

    public static void Show(Action<DrawnApp> measure)
    {
        if (ContentPacker.Pack(PackOptions.OfCheckout()).Errors is [var error, ..])
            throw new InvalidDataException(error);
        using var window = new BenchmarkWindow();
        window.Show(surface =>
        {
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
    /// The time from the reply with a map's courses to the end of the first frame, with nothing of the map loaded before.
    /// </summary>
    public double SecondsToOpen(string map, VeskPanel panel)
    {
        var hasReply = false;
        App.Act(() => App.Playground.ChangeCourseLoadMap(map, () => hasReply = true));
        App.WaitUntil(() => hasReply, "the courses of the map");
        var watch = Stopwatch.StartNew();
        App.Stage.Guard(() => CanvasManager.instance.SwitchPanel(panel));
        Frame();
        return watch.Elapsed.TotalSeconds;
    }

    /// <summary>A frame as the window draws it.</summary>
    public void FrameByChanges()
    {
        App.Stage.Step(FrameTime);
        App.Stage.Shared<Renderer>().DrawChanges(surface.Canvas);
        surface.Flush(submit: true, synchronous: true);
    }

    /// <summary>
    /// The cost of a frame and of what is done before it. Without a graphics card the pixels cost more than a frame whoever
    /// asks for them, so the frame is replayed to know their share.
    /// </summary>
    public FrameCost MeasureFrame(Action before)
    {
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        var watch = Stopwatch.StartNew();
        before();
        Frame();
        var whole = watch.Elapsed.TotalMilliseconds;
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        surface.Canvas.Clear(SKColors.Black);
        App.Stage.Shared<Renderer>().DrawList.Replay(surface.Canvas);
        surface.Flush(submit: true, synchronous: true);
        return new FrameCost(whole, watch.Elapsed.TotalMilliseconds - whole, bytes);
    }

    /// <summary>What frames cost above their pixels while something moves.</summary>
    public List<FrameCost> ReportFrames(string name, Report report, int frames, Action<int> move)
    {
        var costs = Enumerable.Range(0, frames).Select(frame => MeasureFrame(() => move(frame))).ToList();
        var own = costs.Select(cost => cost.Own).Order().ToList();
        Console.Error.WriteLine($"# {name}: {costs.Average(cost => cost.Whole):0.0} ms a frame, of which pixels "
            + $"{costs.Average(cost => cost.Pixels):0.0}; at worst {own[^1]:0.0} ms above them");
        report.AtMost($"{name}.own-ms.median", own[frames / 2], 1000 * FrameTime / 4);
        report.AtMost($"{name}.own-ms.p95", own[frames * 95 / 100], 1000 * FrameTime);
        return costs;
    }
}

/// <param name="Whole">Milliseconds.</param>
/// <param name="Pixels">Those of them that the pixels take.</param>
public readonly record struct FrameCost(double Whole, double Pixels, long Bytes)
{
    public double Own => Whole - Pixels;
}
