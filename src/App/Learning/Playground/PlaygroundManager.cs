using MapNames = Vesk.App.Learning.MapName;

namespace Vesk.App.Learning;

/// <summary>
/// Owns the maps of the current instrument, the learner's progress in them and the learner's position: map, course, lesson.
/// </summary>
[Scriptable]
public sealed partial class PlaygroundManager : VeskElement
{
    /// <summary>The order of the current course on the current map.</summary>
    public int CourseIndex;

    /// <summary>The id of the course to open when its map has arrived.</summary>
    public string Accessory = "";

    public Dictionary<string, VeskMap> maps = [];
    public Dictionary<string, MapState> mapStates = [];

    /// <summary>The song that was started from the song book or the favourites, which belongs to no course.</summary>
    public VeskLesson? PlayMapLesson;

    public LessonState? PlayMapLessonState;

    readonly Dictionary<Instrument, Json_Levels> levelData = [];
    string mapNameField = MapNames.Null;

    /// <summary>Null until start-up has created the application root.</summary>
    public static PlaygroundManager? Instance => Stage.Current.Live<PlaygroundManager>();

    /// <summary>The name of the current map.</summary>
    public string MapName { get => mapNameField; set => mapNameField = value; }

    /// <summary>The current song was started from the song book or the favourites.</summary>
    public bool IsOutsideCourses => mapNameField == MapNames.PlayMap || GlobalData.isCollectionPanel;

    int LessonIndex => GetCourseState()?.latestLessonIndex ?? 0;

    public VeskMap? GetMapData(string mapName)
    {
        if (!maps.TryGetValue(mapName, out var map))
            AppLog.Info($"null map:{mapName}");
        return map;
    }

    public VeskMap? GetMapData() => GlobalData.isCollectionPanel ? null : maps.GetValueOrDefault(mapNameField);

    public MapState? GetMapState(string mapName) => mapStates.GetValueOrDefault(mapName);

    public MapState? GetMapState() => GetMapState(mapNameField);

    public VeskCourse? GetCourseData(string mapName, int courseIdx) => GetMapData(mapName)?.GetCourseData(courseIdx);

    /// <summary>For a song outside the courses this is an empty course of no type.</summary>
    public VeskCourse? GetCourseData() => IsOutsideCourses ? new VeskCourse() : GetCourseData(mapNameField, CourseIndex);

    public VeskCourse? GetLastCourseData() => GetCourseData(mapNameField, CourseIndex - 1);

    public CourseState? GetCourseState(string mapName, int localCourseIdx) =>
        GetMapState(mapName)?.GetCourseState(localCourseIdx);

    public CourseState? GetCourseState() => GetCourseState(mapNameField, CourseIndex);

    /// <summary>-1 when there is no current map.</summary>
    public int GetCourseCount() => GetMapData()?.GetCourseCount() ?? -1;

    public VeskLesson? GetLessonData(string mapName, int localCourseIdx, int lessonIdx) =>
        GetCourseData(mapName, localCourseIdx)?.GetLessonData(lessonIdx);

    public VeskLesson? GetLessonData()
    {
        if (!IsOutsideCourses)
            return GetLessonData(mapNameField, CourseIndex, LessonIndex);
        Logger.Log("当前实在曲库世界打开演奏界面");
        return PlayMapLesson;
    }

    public LessonState? GetLessonState(string mapName, int courseIdx, int lessonIdx) =>
        GetCourseState(mapName, courseIdx)?.GetLessonState(lessonIdx);

    public LessonState? GetLessonState() =>
        IsOutsideCourses ? PlayMapLessonState : GetLessonState(mapNameField, CourseIndex, LessonIndex);

    /// <summary>Whether the current lesson is that one.</summary>
    public bool IsMatch(string mapName, int courseOrder, int lessonOrder) =>
        GetMapData()?.mapName == mapName && GetCourseData()?.order == courseOrder && GetLessonData()?.order == lessonOrder;

    public string GetMapName()
    {
        Logger.Log("newLog", $"mapName:{mapNameField}");
        return mapNameField;
    }

    /// <summary>The current world, as the analytics name it.</summary>
    public string GetMapChineseName() =>
        mapNameField == MapNames.StudyMap ? "学习"
        : mapNameField == MapNames.PracticeMap ? "练习"
        : mapNameField == MapNames.PlayMap ? "演奏"
        : "其他";

    public void SetLevels(Json_Levels levels) => levelData[GlobalData.CurrentInstrument] = levels;

    public Json_Levels? GetLevels() => levelData.GetValueOrDefault(GlobalData.CurrentInstrument);

    /// <summary>Moves the position without loading anything.</summary>
    public void SetCurrentLesson(string mapName, int courseOrder, int lessonOrder)
    {
        mapNameField = mapName;
        CourseIndex = courseOrder;
        GetCourseState()?.latestLessonIndex = lessonOrder;
    }

    public void ResetCourseIdx() => CourseIndex = 0;

    /// <summary>Forgets the progress of the learner who signs out.</summary>
    public void ResetData()
    {
        ResetCourseIdx();
        navigation++;
        foreach (var map in maps.Values)
            map.Reset();
        openedCourses.Clear();
        learntMaps.Clear();
    }

    protected override void OnCreate()
    {
        SendProgressEvent += reply => app.userManager.OnLessonResult(reply);
        Listen<SessionEndedMessage>(_ => ResetData());
        Listen<PurchaseMessage>(_ => ForgetCourses());
        Listen<ReportAnsweredMessage>(MapNews.Keep);
    }
}
