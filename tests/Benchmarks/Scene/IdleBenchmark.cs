using System.Diagnostics;
using Vesk.App.Framework;
using Vesk.App.Learning;
using Vesk.Scene;

namespace Vesk.Benchmarks;

/// <summary>
/// What a window costs while nobody touches it, as a share of drawing every frame whole: home and the store's event, which have
/// most that moves, the practice map, and an album.
/// </summary>
public sealed class IdleBenchmark : IBenchmark
{
    const int Frames = 300;

    // Until the compiler has seen which code runs often.
    const int WarmUpFrames = 900;

    public string Group => "idle";

    public void Run(Report report) => DrawnApp.Show(drawn =>
    {
        var app = drawn.App;
        app.SignIn();
        for (var i = 0; i < WarmUpFrames; i++)
            drawn.FrameByChanges();
        Measure("home", 0.25);

        var moving = app.Stage.Root.GetAllBelow<Idle>().Concat<Component>(app.Stage.Root.GetAllBelow<Animator>()).ToList();
        moving.ForEach(component => component.Enabled = false);
        Measure("still", 0.05);

        moving.OfType<Idle>().First(idle => idle.motion == Idle.Motion.Breathe && idle.Node.ActiveInHierarchy).Enabled = true;
        Measure("breathing", 0.15);

        app.Open(VeskPanel.GiftBagPanel);
        app.Tap("GiftAndRecharge/EventPlanning");
        app.Run(2);
        Measure("event", 0.25);

        app.OpenMap(MapName.PracticeMap);
        app.Run(2);
        Measure("practicemap", 0.25);

        app.OpenCourse(0, MapName.PlayMap);
        app.Run(2);
        Measure("album", 0.25);

        void Measure(string name, double limit)
        {
            drawn.FrameByChanges();
            var changes = Milliseconds(drawn.FrameByChanges);
            var whole = Milliseconds(drawn.Frame);
            Console.Error.WriteLine($"# {name}: {changes:0.00} ms a frame against {whole:0.00} ms");
            report.AtMost($"idle.{name}.share", changes / whole, limit);
        }
    });

    // Time of the processor, which several threads may spend side by side.
    static double Milliseconds(Action frame)
    {
        using var process = Process.GetCurrentProcess();
        var before = process.TotalProcessorTime;
        for (var i = 0; i < Frames; i++)
            frame();
        process.Refresh();
        return (process.TotalProcessorTime - before).TotalMilliseconds / Frames;
    }
}
