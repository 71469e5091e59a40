/*
 * Starts the app and an empty window as separate processes and reports how many seconds later the
 * app's first frame comes. Both announce it by printing the same line, which the parent waits for
 * on their redirected output. The benchmark program serves as its own empty window when started
 * with the argument below.
 */
using System.Diagnostics;
using SkiaSharp;
using Vesk.Desktop;
using Vesk.Pack;

namespace Vesk.Benchmarks;

/// <summary>How much later than an empty window the app shows its first frame, its server's start included.</summary>
public sealed class StartBenchmark : IBenchmark
{
    /// <summary>Makes this program the empty window.</summary>
    public const string EmptyWindowArgument = "--empty-window";

    public string Group => "scene";

    public static void ShowEmptyWindow()
    {
        using var window = new NativeWindow("Empty");
        window.Show(canvas =>
        {
            canvas.Clear(SKColors.Black);
            return [canvas.DeviceClipBounds];
        });
        Console.WriteLine(DesktopApp.FramesDrawn);
    }

    public void Run(Report report)
    {
        // Packed before a clock runs, so packing never counts as part of a start.
        if (ContentPacker.Pack(PackOptions.OfCheckout()).Errors is [var error, ..])
            throw new InvalidDataException(error);
        using var display = new Display();
        var data = Directory.CreateTempSubdirectory("vesk-benchmark");
        try
        {
            double App() => SecondsToFirstFrame("Vesk.Desktop", "--frames", "1", "--data", data.FullName);
            double Empty() => SecondsToFirstFrame("Vesk.Benchmarks", EmptyWindowArgument);
            // Subtracts within each pair before taking the median: 1.1 s for the app and 0.5 s for
            // the empty window give 0.6, within the limit.
            report.AtMost("scene.start.extra-seconds", Report.MedianOfFive(() => App() - Empty()), 0.7);
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    static double SecondsToFirstFrame(string program, params string[] arguments)
    {
        var watch = Stopwatch.StartNew();
        var path = Path.Combine(AppContext.BaseDirectory, program);
        var start = new ProcessStartInfo(path, arguments) { RedirectStandardOutput = true };
        using var process = Process.Start(start)!;
        var line = "";
        while (line != DesktopApp.FramesDrawn)
        {
            // Null means that the output was closed; without the exception the loop would go on
            // for ever.
            line = process.StandardOutput.ReadLine()
                ?? throw new InvalidOperationException($"{program} ended without drawing a frame.");
        }
        // Stopped before waiting for the exit, so shutting down is not counted.
        watch.Stop();
        process.WaitForExit();
        return watch.Elapsed.TotalSeconds;
    }
}
