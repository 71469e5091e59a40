using Vesk.App.Framework;
using Vesk.App.Learning;

namespace Vesk.Benchmarks;

/// <summary>How soon the maps of the practice and play worlds stand, and what a frame costs while they scroll.</summary>
public sealed class WorldMapBenchmark : IBenchmark
{
    const int Frames = 240;

    public string Group => "worldmaps";

    public void Run(Report report) => DrawnApp.Show(drawn =>
    {
        drawn.App.SignIn(Instrument.Guitar);
        drawn.App.Run(3);
        drawn.Draw();
        Measure("practicemap", MapName.PracticeMap, VeskPanel.PracticeMapPanel);
        Measure("playmap", MapName.PlayMap, VeskPanel.PlayMapPanel);

        void Measure(string name, string map, VeskPanel panel)
        {
            report.AtMost($"{name}.open.seconds", drawn.SecondsToOpen(map, panel), 0.5);
            drawn.App.Run(2);
            var content = CanvasManager.instance.ReturnTopPanel()!.Node["Scroll View/Viewport/Content"];
            var way = content.Height - content.Parent!.Height;
            var costs = drawn.ReportFrames($"{name}.scroll", report, Frames, frame => content.Y = way * frame / Frames);
            report.AtMost($"{name}.scroll.bytes", costs.Select(cost => cost.Bytes).Order().ElementAt(Frames / 2), 0);
        }
    });
}
