/*
 * Reads maps, courses and lessons from the server in a chain of requests, each sent only once the
 * reply before it has been parsed. GetMaps starts it, GetCourse needs the maps, and GetOneCourse
 * needs the courses. Read puts each reply into mapList, from which Collect builds the dictionary
 * for that step. The script's own request, SendRequest in the base class, goes through
 * LessonRequest and touches none of these.
 */
namespace Vesk.App.Practice;

/// <summary>The pages of a slide. It fetches a course for its script, and can walk the musicality map by itself.</summary>
public sealed class ReadPanel : ExercisePanel
{
    const string DefaultCourseId = "5efbe5bb8a647f796954334e";
    const string MusicalityMap = "MusicianStudyMap";

    /// <summary>The walk has read the lessons of a course.</summary>
    [Scriptable]
    public bool isLoaded;

    /// <summary>
    /// The latest reply of the walk. Each one replaces the last, so a parser has to run before the
    /// next reply comes in.
    /// </summary>
    JsonTree mapList = JsonTree.Missing;

    public enum CourseName { Rhythm, Ballad, None }

    public enum CourseType { BusStop, Wharf, None }

    public enum BalladLessonType { Slide, Game, None }

    public Dictionary<string, Map> maps { get; private set; } = [];

    /// <summary>
    /// Keyed by the name as the server writes it, not by CourseName, so courses that all map to
    /// None stay apart.
    /// </summary>
    public Dictionary<string, Course> courses { get; private set; } = [];

    /// <summary>
    /// Keyed by the lesson's order, not by its id.
    /// </summary>
    public Dictionary<int, Lesson> lessons { get; private set; } = [];

    [Scriptable]
    public override void OnOpen()
    {
        AppLog.Info("ReadPanel CS -----");
        OnOpenForLua();
    }

    /// <summary>Walks from the list of maps to the lessons of the folk course; without a musicality map it stops there.</summary>
    public void GetMaps() => Read(HttpRequest.Get("/map/list"), () =>
    {
        ParseMapFromJson();
        GetCourse();
    });

    /// <summary>
    /// Only an empty id falls back to the default course; a null one is passed on as it is.
    /// </summary>
    protected override HttpRequest LessonRequest() => CourseRequest(LessonId is "" ? DefaultCourseId : LessonId);

    HttpRequest CourseRequest(string? id) => RequestOfUser("/course/listOneWithUnlock").set("courseId", id);

    void GetCourse()
    {
        if (!maps.TryGetValue(MusicalityMap, out var map))
            return;
        Read(RequestOfUser("/course/listByMapIdWithUnlock").set("mapId", map.Id), () =>
        {
            ParseCourseFromJson();
            GetOneCourse();
        });
    }

    void GetOneCourse()
    {
        // Just one server name maps to Ballad and the names are unique keys, so this sends one
        // request at most.
        foreach (var course in courses.Values.Where(course => course.Name == CourseName.Ballad))
            Read(CourseRequest(course.Id), ParseOneCourseFromJson);
    }

    /// <summary>
    /// The panel may be gone by the time the reply arrives, in which case the walk ends here.
    /// Otherwise mapList is set before parse runs, because the parsers read it rather than take an
    /// argument.
    /// </summary>
    void Read(HttpRequest request, Action parse) => request.setOnResponse(reply =>
    {
        if (Node.IsDestroyed)
            return;
        Logger.Log("dev", $"mapList:{reply}");
        mapList = reply;
        parse();
    }).send();

    void ParseMapFromJson() =>
        maps = Collect("maps", map => map["name"].Text, map => new Map(map["_id"].Text, map["name"].Text, map["newSong"].AsBool));

    /// <summary>
    /// An unknown name or type becomes None and the course is still kept. Ballad stands for the
    /// folk course, which is the one that GetOneCourse looks for.
    /// </summary>
    void ParseCourseFromJson() => courses = Collect("courses", course => course["name"].Text, course => new Course(
        course["_id"].Text,
        course["name"].Text switch
        {
            "Rhythm_Musicianship" => CourseName.Rhythm,
            "Folk_Musicianship" => CourseName.Ballad,
            _ => CourseName.None,
        },
        course["type"].Text switch { "busStop" => CourseType.BusStop, "wharf" => CourseType.Wharf, _ => CourseType.None },
        course["chineseName"].Text));

    void ParseOneCourseFromJson()
    {
        lessons = Collect("lessons", lesson => lesson["order"].AsInt, lesson => new Lesson(
            lesson["_id"].Text,
            lesson["lessonType"].Text switch
            {
                "slide" => BalladLessonType.Slide,
                "game" => BalladLessonType.Game,
                _ => BalladLessonType.None,
            },
            lesson["order"].AsInt, lesson["name"].Text, lesson["left"].Text, lesson["right"].Text,
            lesson["isEnabled"].AsBool, lesson["isUnlocked"].AsBool));
        AppLog.Info("Lesson Parsing Complete");
        // Set last, so that whoever waits for it finds the lessons filled in.
        isLoaded = true;
    }

    // A later entry replaces an earlier one of the same key.
    Dictionary<TKey, TRecord> Collect<TKey, TRecord>(string list, Func<JsonTree, TKey> key, Func<JsonTree, TRecord> read)
        where TKey : notnull =>
        mapList["payload"][list].GroupBy(key).ToDictionary(group => group.Key, group => read(group.Last()));

    public sealed record Map(string Id, string Name, bool NewSong);

    public sealed record Course(string Id, CourseName Name, CourseType Type, string ChineseName);

    public sealed record Lesson(string Id, BalladLessonType LessonType, int Order, string Name, string Left, string Right,
        bool IsEnabled, bool IsUnlocked);
}
