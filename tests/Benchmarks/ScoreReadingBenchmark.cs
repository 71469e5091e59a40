using System.Diagnostics;
using Vesk.App.Score;
using Vesk.Songs;

namespace Vesk.Benchmarks;

/// <summary>
/// Reads scores of 100 measures: a melody, and the densest kind the app has, six strums of a chord in every bar.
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
    }

    static double Milliseconds(string name)
    {
        var text = Lengthened(new SongSources(Workspace.Locate()).Arrange(SongName.Parse(name)));
        for (var warming = Stopwatch.StartNew(); warming.Elapsed.TotalSeconds < 2;)
            _ = new MusicXML(text, isUkulele: false);
        return Report.MedianOfFive(() =>
        {
            var watch = Stopwatch.StartNew();
            _ = new MusicXML(text, isUkulele: false);
            return watch.Elapsed.TotalMilliseconds;
        });
    }

    static string Lengthened(Song song)
    {
        var tune = song.Tune with { Bars = Measures };
        var strokes = Enumerable.Range(0, Measures / song.Tune.Bars + 1)
            .SelectMany(round => song.Strokes.Select(stroke => stroke with { Start = stroke.Start + round * song.Tune.Length }))
            .Where(stroke => stroke.End <= tune.Length);
        return new ScoreWriter(song with { Tune = tune, Strokes = [.. strokes] }).Write();
    }
}
