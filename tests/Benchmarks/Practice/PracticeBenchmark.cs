using System.Text.Json.Nodes;
using SkiaSharp;
using Vesk.App.Practice;
using Vesk.Pack;
using Vesk.Server;

namespace Vesk.Benchmarks;

/// <summary>
/// The real practice screen at 1920 × 1080 while a learner plays: the song with the most strokes a second and the one with the
/// most notes a second, each in both modes.
/// </summary>
public sealed class PracticeBenchmark : IBenchmark
{
    const int FramesARun = 2500;
    const int DrawnFrames = 120;

    public string Group => "practice";

    public void Run(Report report)
    {
        var frames = new List<PlayedFrame>(4 * FramesARun);
        var ratios = new List<double>();
        using var window = new BenchmarkWindow();
        foreach (var (station, order) in DensestLessons())
        {
            foreach (var mode in new[] { ModelType.Performance, ModelType.Practice })
            {
                using var run = new PracticeRun(station, order, mode);
                for (var frame = 0; frame < FramesARun; frame++)
                    frames.Add(run.MeasureFrame());
                window.Show(surface => ratios.Add(CostOverBareDrawing(run, surface)));
            }
        }

        var times = frames.Select(frame => frame.Milliseconds).Order().ToList();
        Console.Error.WriteLine($"# median frame {times[times.Count / 2]:0.00} ms, longest {times[^1]:0.0} ms");
        report.AtMost("practice.ratio", ratios.Max(), 1.5);
        report.AtMost("practice.frame-ms-99.9", times[times.Count * 999 / 1000 - 1], 4);
        report.AtMost("practice.clock-difference-ms", frames.Max(frame => frame.ClockDifferenceMs), 5);
        // A colour that is drawn for the first time gets a filter of its own, once.
        report.AtMost("practice.bytes-a-frame", frames.Average(frame => frame.Bytes), 1);
    }

    static IEnumerable<(Station Station, int Order)> DensestLessons()
    {
        var checkout = PackOptions.OfCheckout();
        var worlds = Worlds.Load(Path.Combine(checkout.Content, "worlds"));
        var songs = (
            from grade in worlds.Find(World.Guitar)!.Grades
            from map in new[] { grade.StudyMap, grade.PracticeMap }.OfType<Map>()
            from course in map.Courses
            from entry in course.Lessons.Index()
            where entry.Item is SongLesson
            let folder = Path.Combine(checkout.Output, "../media/songs", ((SongLesson)entry.Item).Song.Name)
            let facts = JsonNode.Parse(File.ReadAllText(Path.Combine(folder, "song.json")))!
            select (
                Place: (worlds.FindCourse(course.Id)!, entry.Index),
                Strokes: (double)facts["notes"]! / (double)facts["seconds"]!,
                Notes: File.ReadAllText(Path.Combine(folder, "score.xml")).AsSpan().Count("<note>") / (double)facts["seconds"]!)
        ).ToList();
        return [songs.MaxBy(song => song.Strokes).Place, songs.MaxBy(song => song.Notes).Place];
    }

    // The two take turns frame by frame, so that a busy machine slows both alike.
    static double CostOverBareDrawing(PracticeRun run, SKSurface surface)
    {
        var ratios = new List<double>();
        for (var frame = 0; frame < DrawnFrames; frame++)
        {
            run.Listen();
            ratios.Add(Time(() => run.Step(surface.Canvas)) / Time(() => run.DrawBare(surface.Canvas)));
        }
        return ratios.Order().ElementAt(DrawnFrames / 2);

        double Time(Action draw) => BenchmarkWindow.Time(surface, draw);
    }
}
