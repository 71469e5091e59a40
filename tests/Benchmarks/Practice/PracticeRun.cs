using System.Diagnostics;
using SkiaSharp;
using Vesk.App.Framework;
using Vesk.App.Practice;
using Vesk.Drive;
using Vesk.Scene;
using Vesk.Server;

namespace Vesk.Benchmarks;

readonly record struct PlayedFrame(double Milliseconds, long Bytes, double ClockDifferenceMs);

/// <summary>The app with one song open and well under way, played by a learner who misses a note in ten.</summary>
sealed class PracticeRun : IDisposable
{
    const double FrameTime = 1.0 / 60;

    // Long enough for the reports of the song's start to have gone to the server.
    const int WarmUpFrames = 960;

    readonly Driver app = new();
    readonly SKNoDrawCanvas nowhere = new(1920, 1080);
    readonly TablatureViewController roll;
    readonly Renderer renderer;

    public PracticeRun(Station station, int lesson, ModelType mode)
    {
        app.SignIn();
        new Script(app, Console.Error).Run("include learner");
        app.Act(() => GlobalData.CurrentCourseGrade = Enum.Parse<CourseGrade>(station.Grade.Degree));
        app.LaunchLesson(station.Course.Order, lesson, station.Map.Name);
        app.PlayAlong(0.9);
        if (mode == ModelType.Practice)
        {
            app.Tap("PlayToggle");
            app.Run(1);
            app.Tap("_Model");
        }
        roll = app.Song.tablatureVC;
        renderer = app.Stage.Shared<Renderer>();
        app.Run(1);
        for (var frame = 0; frame < WarmUpFrames; frame++)
            MeasureFrame();
    }

    /// <summary>The work of the audio thread, which is no part of a frame.</summary>
    public void Listen() => app.Room.Advance(FrameTime);

    public void Step(SKCanvas canvas)
    {
        app.Stage.Step(FrameTime);
        renderer.Draw(canvas);
    }

    public void DrawBare(SKCanvas canvas)
    {
        canvas.Clear(SKColors.Black);
        renderer.DrawList.Replay(canvas);
    }

    /// <summary>Update, layout and recording, on a canvas that paints nothing.</summary>
    public PlayedFrame MeasureFrame()
    {
        Listen();
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        var start = Stopwatch.GetTimestamp();
        Step(nowhere);
        var time = Stopwatch.GetElapsedTime(start);
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        if (app.Song.state != E_States.Playing)
            throw app.Failure($"The song does not play: {app.Song.state}.");
        var shown = -roll.measures_rollsRTF.X / roll.speed;
        var difference = 1000 * Math.Abs(shown - app.Room.Engine.Position);
        return new PlayedFrame(time.TotalMilliseconds, bytes, difference);
    }

    public void Dispose()
    {
        app.Dispose();
        nowhere.Dispose();
    }
}
