using System.Diagnostics;
using SkiaSharp;
using Vesk.Drive;
using Vesk.Hearing;
using Vesk.Pack;
using Vesk.Scene;

namespace Vesk.Benchmarks;

/// <summary>What the frames of the lessons that are scripts cost, up to those in which a new row is laid out.</summary>
public sealed class ScriptBenchmark : IBenchmark
{
    const double FrameTime = 1.0 / 60;
    const int Frames = 1800;
    const int FramesBetweenTaps = 30;

    public string Group => "scripts";

    public void Run(Report report)
    {
        if (ContentPacker.Pack(PackOptions.OfCheckout()).Errors is [var error, ..])
            throw new InvalidDataException(error);
        Measure(report, "tapping", taps: true, "sign-in musicality", "exercise 10 5", "solve 1 1");
        Measure(report, "singing", taps: false, "sign-in musicality", "allow", "exercise 11 5", "solve 1 1");
        // The collection that follows a change of screen falls into the count-in. It blocks here, but not in the app.
        Measure(report, "keyboard", taps: false,
            "sign-in keyboard", "include learner", "advance 4 2", "lesson 4 2", "wait Count", "play-along", "run 1");
    }

    // Two runs have the same frames. The quicker of each pair counts, so that another process's turn is not taken for a hitch.
    static void Measure(Report report, string name, bool taps, params string[] opening)
    {
        var frames = Play(opening, taps).Zip(Play(opening, taps))
            .Select(pair => pair.First.Milliseconds < pair.Second.Milliseconds ? pair.First : pair.Second).ToList();
        var times = frames.Select(frame => frame.Milliseconds).Order().ToList();
        var sizes = frames.Select(frame => frame.Bytes).Order().ToList();
        Console.Error.WriteLine($"# {name}: {sizes[Frames / 2]} bytes in the median frame, {sizes[^1]} at most; "
            + $"the slowest take {string.Join(", ", times[^6..].Select(time => $"{time:0.0}"))} ms");
        report.AtMost($"scripts.{name}.frame-ms.median", times[Frames / 2], 1000 * FrameTime / 4);
        report.AtMost($"scripts.{name}.frame-ms.worst", times[^1], 1000 * FrameTime);
    }

    /// <summary>Update, layout and recording, on a canvas that paints nothing.</summary>
    static List<(double Milliseconds, long Bytes)> Play(string[] opening, bool taps)
    {
        using var app = new Driver();
        using var nowhere = new SKNoDrawCanvas(1920, 1080);
        new Script(app, Console.Error).Run(opening);
        var renderer = app.Stage.Shared<Renderer>();
        renderer.Draw(nowhere);
        var frames = new List<(double Milliseconds, long Bytes)>();
        while (frames.Count < Frames)
        {
            app.Room.Advance(FrameTime);
            if (taps && frames.Count % FramesBetweenTaps == 0)
            {
                Input.Current.PressKey(Key.Space);
                Input.Current.ReleaseKey(Key.Space);
            }
            var bytes = GC.GetAllocatedBytesForCurrentThread();
            var start = Stopwatch.GetTimestamp();
            app.Stage.Step(FrameTime);
            renderer.Draw(nowhere);
            frames.Add((Stopwatch.GetElapsedTime(start).TotalMilliseconds, GC.GetAllocatedBytesForCurrentThread() - bytes));
        }
        if (app.Room.Engine.State != PlayState.Playing)
            throw app.Failure("The lesson does not run.");
        return frames;
    }
}
