using System.Diagnostics;
using System.Numerics;
using Vesk.App.Framework;
using Vesk.App.Learning;
using Vesk.Scene;

namespace Vesk.Benchmarks;

/// <summary>
/// What a window costs while nobody touches it, as a share of drawing every frame whole: home and the store's event, which have
/// most that moves, the practice map, an album, a practice room, a station's board, a box over it, and a clip.
/// </summary>
public sealed class IdleBenchmark : IBenchmark
{
    const int Frames = 300;

    // Until the compiler has seen which code runs often.
    const int WarmUpFrames = 900;

    static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);
    static readonly Vector2 Middle = new(960, 540);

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

        app.OpenCourse(0, MapName.PracticeMap);
        app.Run(2);
        Measure("room", 0.25);

        app.OpenCourse(0);
        app.Run(2);
        app.Wheel(Middle, -1);
        app.Run(2);
        Measure("board", 0.25);

        app.Act(() => MessageBox.Tell("998190"));
        app.Run(1);
        Measure("box", 0.25);
        app.Tap("_Button1");

        app.LaunchLesson(0, 0);
        app.Run(4);
        Measure("clip", 0.25);

        void Measure(string name, double limit)
        {
            drawn.FrameByChanges();
            var changes = Milliseconds(app.Stage, drawn.FrameByChanges);
            var whole = Milliseconds(app.Stage, drawn.Frame);
            Console.Error.WriteLine($"# {name}: {changes:0.00} ms a frame against {whole:0.00} ms");
            report.AtMost($"idle.{name}.share", changes / whole, limit);
        }
    });

    // Time of the processor, which several threads may spend side by side.
    static double Milliseconds(Stage stage, Action frame)
    {
        using var process = Process.GetCurrentProcess();
        var before = process.TotalProcessorTime;
        for (var i = 0; i < Frames; i++)
        {
            stage.WaitUntilIdle(Patience);
            frame();
        }
        process.Refresh();
        return (process.TotalProcessorTime - before).TotalMilliseconds / Frames;
    }
}
