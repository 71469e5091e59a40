namespace Vesk.App.Learning;

/// <summary>One map of a world, with its courses by their order.</summary>
[Scriptable]
public sealed class VeskMap(bool hasNewSong)
{
    public string id = "";
    public string mapName = MapName.Null;

    /// <summary>The course list has been read.</summary>
    public bool isLoaded;

    public bool hasNewSong = hasNewSong;

    /// <summary>The biscuits for a finished course that no screen has shown yet.</summary>
    public int coursePassAddBiscuit;

    public Dictionary<int, VeskCourse> courses = [];

    public void SetData(Json_listByMapIdWithUnlock data)
    {
        id = data._id;
        mapName = data.name;
        isLoaded = true;
        if (mapName == MapName.Null)
            AppLog.Error("mapName parse error");
        courses.Clear();
        foreach (var entry in data.courses)
        {
            var course = new VeskCourse();
            course.SetData(entry);
            courses[course.order] = course;
        }
    }

    public int GetCourseCount() => courses.Count;

    public VeskCourse? GetCourseData(int order) => courses.GetValueOrDefault(order);

    public void Reset()
    {
        courses.Clear();
        isLoaded = false;
        coursePassAddBiscuit = 0;
    }
}
