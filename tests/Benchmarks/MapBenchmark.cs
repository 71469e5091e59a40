/*
 * Signs in a keyboard learner with the guide steps completed and several stations advanced, then
 * times the opening of the study map and two runs of 240 frames on it. The map's manager is looked
 * up after the panel has been opened. The zoom run starts from wherever the pan run left the map.
 */
using Vesk.App.Framework;
using Vesk.App.Learning;
using Vesk.App.Account;
using Vesk.Drive;

namespace Vesk.Benchmarks;

/// <summary>How soon the largest study map is on the screen, and what a frame costs while it is panned and zoomed.</summary>
public sealed class MapBenchmark : IBenchmark
{
    const int Frames = 240;
    const int FarthestStation = 7;

    public string Group => "map";

    public void Run(Report report) => DrawnApp.Show(drawn =>
    {
        var app = drawn.App;
        Prepare(app);
        drawn.Draw();
        report.AtMost("map.open.seconds", drawn.SecondsToOpen(MapName.StudyMap, VeskPanel.StudyMapPanel), 0.5);
        var map = app.Stage.Live<StudyMapManager>()!;
        drawn.ReportFrames("map.pan", report, Frames, _ => map.mapTouchController!.MoveMap(-24, 0));
        drawn.ReportFrames("map.zoom", report, Frames, frame =>
        {
            // The direction turns every 60 frames: frames 0 to 59 ask for growth by 1.015 each,
            // together about 2.44 times, and 60 to 119 ask for the inverse.
            map.mapScaleController!.ScaleImmediate(frame / 60 % 2 == 0 ? 1.015f : 1 / 1.015f);
            map.mapMoveController!.SetLimit();
        });
    });

    static void Prepare(Driver app)
    {
        app.SignIn(Instrument.Keyboard);
        app.Server.Backstage.CompleteSteps(app.Server.Backstage.LatestLearnerId, NavigationProgressDefine.flow1,
            NavigationProgressDefine.studymap1, NavigationProgressDefine.studyMapTeaching, NavigationProgressDefine.studyMapGift);
        app.Advance(FarthestStation);
        app.Run(3);
    }
}
