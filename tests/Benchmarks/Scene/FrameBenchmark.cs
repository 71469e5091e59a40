/*
 * Compares the scene layer with bare drawing on a surface of the benchmark window. For each of two
 * scenes it times frames against a replay of the same draw list, then counts the bytes that frames
 * allocate. A third measurement puts a clip over the practice scene and relates drawing only
 * changes to drawing everything. Stages get a fixed random seed, so runs see the same random
 * numbers.
 */
using SkiaSharp;
using Vesk.Scene;

namespace Vesk.Benchmarks;

/// <summary>
/// What a whole frame of the scene layer costs over bare drawing, on the window's kind of surface, and what one costs that is
/// covered by a clip, as a share of drawing all that lies below.
/// </summary>
public sealed class FrameBenchmark : IBenchmark
{
    const int Frames = 60;
    const double FrameTime = 1.0 / 60;
    const double MostOverhead = 1.25;
    const double MostBelowClip = 0.25;

    public string Group => "scene";

    public void Run(Report report)
    {
        using var window = new BenchmarkWindow();
        window.Show(surface =>
        {
            Measure("practice", BenchmarkScenes.Practice, surface, report);
            Measure("map", BenchmarkScenes.Map, surface, report);
            MeasureClip(surface, report);
        });
    }

    static void MeasureClip(SKSurface surface, Report report)
    {
        using var stage = new Stage(random: new Random(1));
        BenchmarkScenes.Practice(stage);
        BenchmarkScenes.Clip(stage);
        var renderer = stage.Shared<Renderer>();

        double Milliseconds(Action draw) => Enumerable.Range(0, Frames).Average(_ =>
        {
            // Stepping stays outside the timed action, so the share compares drawing alone.
            stage.Step(FrameTime);
            return BenchmarkWindow.Time(surface, draw);
        });

        // A ratio of two averages over 60 frames: 1 ms for the changes against 5 ms for everything
        // gives 0.2, which is within 0.25.
        report.AtMost("scene.clip.share", Report.MedianOfFive(() =>
            Milliseconds(() => renderer.DrawChanges(surface.Canvas)) / Milliseconds(() => renderer.Draw(surface.Canvas))), MostBelowClip);
    }

    static void Measure(string name, Action<Stage> build, SKSurface surface, Report report)
    {
        using var stage = new Stage(random: new Random(1));
        build(stage);
        var renderer = stage.Shared<Renderer>();
        var bare = new BareDrawing();
        var canvas = surface.Canvas;
        // Drawing hangs on the stage's draw phase, so a timed step covers both the update and the
        // drawing.
        stage.DrawPhase += () => renderer.Draw(canvas);
        Action whole = () => stage.Step(FrameTime);
        // Draws the list that the renderer holds from the whole frame before it, which is why the
        // whole frame has to go first in each pair.
        Action baseline = () => bare.Draw(canvas, renderer.DrawList);

        // The two take turns frame by frame, so that a busy machine slows both alike.
        (double Whole, double Bare) Milliseconds()
        {
            var times = Enumerable.Range(0, Frames).Select(_ => (Time(whole), Time(baseline))).ToList();
            return (times.Average(time => time.Item1), times.Average(time => time.Item2));
        }

        double Time(Action draw) => BenchmarkWindow.Time(surface, draw);

        // A round whose result is dropped, so that one-time costs stay out of the five that count.
        Milliseconds();
        // Sorts by ratio but keeps both times of a run together, so the printed milliseconds
        // belong to the reported ratio.
        var median = Enumerable.Range(0, 5).Select(_ => Milliseconds()).OrderBy(run => run.Whole / run.Bare).ElementAt(2);
        Console.Error.WriteLine($"# {name}: {median.Whole:0.0} ms against {median.Bare:0.0} ms");
        report.AtMost($"scene.{name}.ratio", median.Whole / median.Bare, MostOverhead);

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var frame = 0; frame < Frames; frame++)
        {
            whole();
            surface.Flush(submit: true, synchronous: true);
        }
        var allocated = GC.GetAllocatedBytesForCurrentThread() - before;
        // Divided as a double: 30 bytes over 60 frames give 0.5 and exceed the limit of 0, where
        // whole numbers would round down to 0.
        report.AtMost($"scene.{name}.bytes-a-frame", (double)allocated / Frames, 0);
    }
}
