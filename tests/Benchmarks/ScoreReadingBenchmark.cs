/*
 * Times how long it takes to parse two scores stretched to 100 bars, then opens the denser one in
 * the running app's tablature panel and scrolls it down step by step. The scores are arranged from
 * the workspace's song sources and written out as text before a clock starts, so only reading and
 * showing them count.
 */
using System.Diagnostics;
using Vesk.App.Framework;
using Vesk.App.Notation;
using Vesk.Drive;
using Vesk.Songs;

namespace Vesk.Benchmarks;

/// <summary>
/// Reads scores of 100 measures: a melody, and the densest kind the app has, six strums of a chord in every bar.
/// The dense one is also opened and scrolled as a sheet.
/// </summary>
public sealed class ScoreReadingBenchmark : IBenchmark
{
    const int Measures = 100;
    const double LimitMs = 10;

    public string Group => "score";

    public void Run(Report report)
    {
        report.AtMost("score.read.melody.ms", Milliseconds("guitar_jasmine_notes"), LimitMs);
        report.AtMost("score.read.strummed.ms", Milliseconds("guitar_summer-seventeen_strum-s8"), LimitMs);
        MeasureSheet(report, Text("guitar_summer-seventeen_strum-s8"));
    }

    static string Text(string name) => Lengthened(new SongSources(Workspace.Locate()).Arrange(SongName.Parse(name)));

    // The frames are those of the driver: everything but the rasterising.
    static void MeasureSheet(Report report, string text)
    {
        using var app = new Driver();
        new Script(app, TextWriter.Null).Run("sign-in", "allow", "latency 0", "lesson 0 1", "wait PracticePanel", "run 3");
        app.Open(VeskPanel.TablaturePanel);
        app.Run(1);
        var sheet = app.Stage.Live<TabView>()!;
        report.AtMost("score.sheet.open.ms", Timed(() => sheet.InitView(text, "")), 300);

        var slowest = 0.0;
        // Moves 40 units a frame and keeps the worst frame, as an average would hide a single
        // stutter. With content 2000 high in a view of 1000, the steps run from 0 to 920, which is
        // 24 frames. Content that hardly exceeds the view gives no frames and a slowest time of 0.
        for (; sheet.contentRtf.Y < sheet.contentRtf.Height - sheet.scrollViewRtf.Height - 40; sheet.contentRtf.Y += 40)
            slowest = Math.Max(slowest, Timed(() => app.Stage.Step(1 / 60.0)));
        report.AtMost("score.sheet.scroll.slowest.ms", slowest, 1000 / 60.0);
    }

    static double Timed(Action action)
    {
        var watch = Stopwatch.StartNew();
        action();
        return watch.Elapsed.TotalMilliseconds;
    }

    static double Milliseconds(string name)
    {
        var text = Text(name);
        // Two seconds of parsing let the runtime compile and optimise the code before the five
        // timed readings.
        for (var warming = Stopwatch.StartNew(); warming.Elapsed.TotalSeconds < 2;)
            _ = new MusicXML(text, isUkulele: false);
        return Report.MedianOfFive(() => Timed(() => _ = new MusicXML(text, isUkulele: false)));
    }

    static string Lengthened(Song song)
    {
        var tune = song.Tune with { Bars = Measures };
        // One round more than the whole quotient covers a remainder: a tune of 16 bars gets 100 /
        // 16 + 1 = 7 rounds, or 112 bars, and the filter drops the strokes that end after bar 100.
        // Each round is shifted by the length of the tune before lengthening.
        var strokes = Enumerable.Range(0, Measures / song.Tune.Bars + 1)
            .SelectMany(round => song.Strokes.Select(stroke => stroke with { Start = stroke.Start + round * song.Tune.Length }))
            .Where(stroke => stroke.End <= tune.Length);
        return new ScoreWriter(song with { Tune = tune, Strokes = [.. strokes] }).Write();
    }
}
