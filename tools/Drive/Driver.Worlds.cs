using Vesk.App.Learning;

namespace Vesk.Drive;

// Short cuts through the worlds. They take the app's own loading operations, but none of the screens on the way.
public sealed partial class Driver
{
    public PlaygroundManager Playground => Stage.Live<PlaygroundManager>() ?? throw Failure("The app has not started up yet.");

    /// <summary>Passes all lessons of the current study map before that one, and starts the app again.</summary>
    public void Advance(int course, int lesson = 0)
    {
        WaitForMaps();
        var learner = Server.Backstage.LatestLearnerId;
        // Only there: owning any other course would open all its stations.
        if (GlobalData.IsMusicality)
            Server.Backstage.Own(learner, MapName.StudyMap);
        Server.Backstage.PassLessons(learner, MapName.StudyMap, course, lesson);
        Start(lastStart);
        WaitForMaps();
    }

    /// <param name="map">The current study map, unless another is named.</param>
    public void OpenMap(string? map = null)
    {
        WaitForMaps();
        ChooseGradeOf(map);
        Act(() => Playground.LoadMap(map ?? MapName.StudyMap));
    }

    public void OpenCourse(int course, string? map = null)
    {
        EnterMap(map);
        Action? openAlbum =
            Playground.MapName == MapName.PlayMap ? () => CanvasManager.instance.SwitchPanel(VeskPanel.PlayCoursePanel) : null;
        Act(() => Playground.LoadCourse(course, openAlbum));
    }

    /// <summary>Makes a lesson the current one, whether it is open or not.</summary>
    public void SelectLesson(int course, int lesson, string? map = null)
    {
        EnterMap(map);
        Load(then => Playground.LoadCourse(course, then), $"course {course}");
        Playground.SetCurrentLesson(Playground.MapName, course, lesson);
        if (Playground.GetLessonData() is null)
            throw Failure($"Course {course} of {Playground.MapName} has no lesson {lesson}.");
    }

    public void LaunchLesson(int course, int lesson, string? map = null)
    {
        SelectLesson(course, lesson, map);
        Act(Playground.LoadLesson);
    }

    // The musicality scripts fetch their map themselves.
    void WaitForMaps()
    {
        WaitSignedIn();
        WaitUntil(() => GlobalData.IsMusicality || Playground.maps.Count > 0, "the list of maps");
    }

    // The screens show the map of the chosen grade, whichever was loaded.
    static void ChooseGradeOf(string? map)
    {
        if (map is null || !(MapName.IsStudyMap(map) || MapName.IsPracticeMap(map)))
            return;
        GlobalData.CurrentCourseGrade = map.EndsWith("IntermediateDegree", StringComparison.Ordinal)
            ? CourseGrade.Intermediate : CourseGrade.Primary;
        GlobalData.WriteCourseGradePrefs();
    }

    void EnterMap(string? map)
    {
        WaitForMaps();
        ChooseGradeOf(map);
        Load(then => Playground.ChangeCourseLoadMap(map ?? MapName.StudyMap, then), "the courses of the map");
    }

    void Load(Action<Action> start, string what)
    {
        var loaded = false;
        Act(() => start(() => loaded = true));
        WaitUntil(() => loaded, what);
    }
}
