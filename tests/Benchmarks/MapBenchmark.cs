using System.Diagnostics;
using System.Numerics;
using SkiaSharp;
using Vesk.App.Framework;
using Vesk.App.Start;
using Vesk.App.Learning;
using Vesk.App.Account;
using Vesk.App.Api;
using Vesk.Desktop;
using Vesk.Drive;
using Vesk.Pack;
using Vesk.Scene;

namespace Vesk.Benchmarks;

/// <summary>How soon the largest study map is on the screen, and what a frame costs while it is panned and zoomed.</summary>
public sealed class MapBenchmark : IBenchmark
{
    const int Frames = 240;
    const int FarthestStation = 7;

    public string Group => "map";

    public void Run(Report report)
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
            Prepare(app);
            Draw(app, surface);
            report.AtMost("map.open.seconds", SecondsToOpen(app, surface), 0.5);
            var map = app.Stage.Live<StudyMapManager>()!;
            Measure("pan", app, surface, report, _ => map.mapTouchController!.MoveMap(-24, 0));
            Measure("zoom", app, surface, report, frame =>
            {
                map.mapScaleController!.ScaleImmediate(frame / 60 % 2 == 0 ? 1.015f : 1 / 1.015f);
                map.mapMoveController!.SetLimit();
            });
        });
    }

    static void Prepare(Driver app)
    {
        app.SignIn(Instrument.Keyboard);
        app.Server.Backstage.CompleteSteps(app.Server.Backstage.LatestLearnerId, NavigationProgressDefine.flow1,
            NavigationProgressDefine.studymap1, NavigationProgressDefine.studyMapTeaching, NavigationProgressDefine.studyMapGift);
        app.Advance(FarthestStation);
        app.Run(3);
    }

    /// <summary>From the reply with the courses to the end of the first frame, with nothing of the map loaded before.</summary>
    static double SecondsToOpen(Driver app, SKSurface surface)
    {
        var hasReply = false;
        app.Act(() => app.Playground.ChangeCourseLoadMap(MapName.StudyMap, () => hasReply = true));
        app.WaitUntil(() => hasReply, "the courses of the map");
        var watch = Stopwatch.StartNew();
        app.Stage.Guard(CanvasManager.instance.SwitchToMapPanel);
        app.Stage.Step(1.0 / app.Stage.TargetFrameRate);
        Draw(app, surface);
        return watch.Elapsed.TotalSeconds;
    }

    // Without a graphics card the pixels cost more than a frame whoever asks for them, so a replay of each frame is taken off.
    static void Measure(string name, Driver app, SKSurface surface, Report report, Action<int> move)
    {
        var renderer = app.Stage.Shared<Renderer>();
        var frameTime = 1.0 / app.Stage.TargetFrameRate;
        var times = new List<Vector2>();
        for (var frame = 0; frame < Frames; frame++)
        {
            var watch = Stopwatch.StartNew();
            move(frame);
            app.Stage.Step(frameTime);
            Draw(app, surface);
            var whole = watch.Elapsed.TotalMilliseconds;
            surface.Canvas.Clear(SKColors.Black);
            renderer.DrawList.Replay(surface.Canvas);
            surface.Flush(submit: true, synchronous: true);
            times.Add(new Vector2((float)whole, (float)(watch.Elapsed.TotalMilliseconds - whole)));
        }
        var own = times.Select(time => time.X - time.Y).Order().ToList();
        Console.Error.WriteLine($"# {name}: {times.Average(time => time.X):0.0} ms a frame, of which pixels "
            + $"{times.Average(time => time.Y):0.0}; at worst {own[^1]:0.0} ms above them");
        report.AtMost($"map.{name}.own-ms.median", own[Frames / 2], 1000 * frameTime / 4);
        report.AtMost($"map.{name}.own-ms.p95", own[Frames * 95 / 100], 1000 * frameTime);
    }

    static void Draw(Driver app, SKSurface surface)
    {
        app.Stage.Shared<Renderer>().Draw(surface.Canvas);
        surface.Flush(submit: true, synchronous: true);
    }
}
