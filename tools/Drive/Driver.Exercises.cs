using Lua;
using Vesk.App.Api;
using Vesk.App.Device;

namespace Vesk.Drive;

// The lessons of the musicality course.
public sealed partial class Driver
{
    const string MusicalityMap = "MusicianStudyMap";

    /// <summary>Opens a lesson from its station's board, as a learner who owns the course, has come that far and knows the latency.</summary>
    public void OpenExercise(int course, int lesson)
    {
        WaitSignedIn();
        Server.Backstage.Own(Server.Backstage.LatestLearnerId, MusicalityMap);
        Server.Backstage.PassLessons(Server.Backstage.LatestLearnerId, MusicalityMap, course, lesson);
        if (AndroidAgent.CheckIfNeedToMeasureLatency())
            Act(() => AndroidAgent.SetLatency((int)(1000 * Room.RoundTrip)));
        WaitUntil(() => CanvasManager.instance.Contains(VeskPanel.MusicalityMapPanel), "the musicality map");
        while (!CanvasManager.instance.CheckTopPanel(VeskPanel.MusicalityMapPanel))
            Act(CanvasManager.instance.ReturnTopPanel()!.PopMe);
        // The map reads what is open when it comes back to the top.
        Act(CanvasManager.instance.ReturnTopPanel()!.OnResume);
        Run(2);
        Act(() => Wait("World").X = -Math.Max(0, Stage.Root[$"Station{course}"].X - Stage.Root.Width / 2));
        Tap($"Station{course}/Stop");
        Wait("LessonManagerPanel");
        Tap($"Stop{lesson}");
        WaitForExercise();
    }

    /// <summary>Does the open lesson until its result shows or the next one opens, or for some seconds.</summary>
    /// <param name="lateMs">How late taps are, as in <see cref="PlayAlong"/>.</param>
    public void Solve(double accuracy = 1, double seconds = double.MaxValue, double lateMs = 0, double spreadMs = 0)
    {
        var panel = WaitForExercise();
        var lesson = panel.Script!["lesson"].Read<LuaTable>();
        var data = Path.Combine(MediaFolder, "exercises", $"{lesson["clip"]}.json");
        var play = JsonTree.Parse(File.ReadAllText(data));
        new ExercisePupil(this, panel, play, accuracy, seconds, Lateness(lateMs, spreadMs)).Solve();
    }

    /// <summary>The clip that an exercise plays now; null in silence.</summary>
    public static string? HeardIn(LuaPanel exercise) =>
        exercise.Script!["sounds"].Read<LuaTable>()[1].TryRead<LuaTable>(out var sound) && sound["began"].TryRead<double>(out _)
            ? sound["sound"].Read<LuaTable>()["clip"].Read<string>()
            : null;

    /// <summary>The open exercise, or the next one if the result of the last still shows.</summary>
    public LuaPanel WaitForExercise()
    {
        LuaPanel? Top() => CanvasManager.instance.ReturnTopPanel() as LuaPanel;
        WaitUntil(() => Top()?.Node.Find("Stage") is { } stage
            && stage.Find("Title")?.Get<Text>()?.Value is { Length: > 0 } && !stage["Result"].Active, "an exercise");
        return Top()!;
    }
}
