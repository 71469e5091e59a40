using Vesk.App.Guidance;
using MapNames = Vesk.App.Learning.MapName;

namespace Vesk.App.Learning;

// Loading maps and courses. A reply goes to the map or course it was asked for, and only the latest request leads anywhere.
public sealed partial class PlaygroundManager
{
    readonly Dictionary<Instrument, JsonTree> instrument2Map = [];
    int navigation;

    /// <summary>A map, course or lesson that was asked for will not open, or a report will have no answer.</summary>
    public event Action? Abandoned;

    /// <summary>Whose maps were loaded last.</summary>
    public Instrument MapsInstrument { get; private set; }

    /// <summary>Makes the maps of the current instrument anew, all of them without courses.</summary>
    public void LoadAllMap(Action? callback = null)
    {
        var instrument = GlobalData.CurrentInstrument;
        if (instrument2Map.TryGetValue(instrument, out var known))
        {
            RebuildMaps(known);
            callback?.Invoke();
            return;
        }
        var request = ++navigation;
        Ask(HttpRequest.Get("/map/list").setOnResponse(reply =>
        {
            Logger.Log("dev", $"maplist:{reply}");
            instrument2Map[instrument] = reply;
            if (request == navigation && instrument == GlobalData.CurrentInstrument)
                LoadAllMap(callback);
        }));
    }

    /// <summary>Sends a request that a screen waits for: a failure shows its box and raises <see cref="Abandoned"/>.</summary>
    public void Ask(HttpRequest request) => request.setOnFailure(() => Abandoned?.Invoke()).send();

    /// <param name="callback">Takes the place of opening the map's screen, but only if the courses had to be fetched.</param>
    public void LoadMap(string mapName, Action? callback = null)
    {
        if (!GuideManager.IsPending(NavigationProgressDefine.flow1))
            app.audioManager.PlaySFXOnClickMapItem();
        if (GetMapData(mapName) is not { isLoaded: true })
        {
            ChangeCourseLoadMap(mapName, callback);
            return;
        }
        navigation++;
        EnterMap(mapName);
        OpenMapScreen();
    }

    /// <summary>Fetches a map's courses even if they are known.</summary>
    public void ChangeCourseLoadMap(string mapName, Action? callback = null) =>
        FetchMap(mapName, _ => (callback ?? OpenMapScreen)());

    /// <summary>Every map asks anew which of its courses are open.</summary>
    public void ForgetCourses()
    {
        GlobalData.justPurchasedProduct = true;
        foreach (var map in maps.Values)
            map.isLoaded = false;
    }

    /// <summary>Opens the course with that id on another map.</summary>
    public void OnLoadCourseToMatch(string mapName, string accessory)
    {
        AppLog.Info(mapName);
        Accessory = accessory;
        FetchMap(mapName, reply =>
        {
            var position = reply.courses.FindIndex(course => course._id == accessory);
            if (position >= 0)
                CourseIndex = position;
            LoadCourseByAccessory(accessory);
        });
    }

    /// <param name="callback">Takes the place of opening the course's screen or its preview.</param>
    public void LoadCourse(int courseIdx, Action? callback = null)
    {
        app.audioManager.PlaySFXOnClickCourseItem();
        CourseIndex = courseIdx;
        FetchCourse(GetCourseData(mapNameField, CourseIndex)?.id, callback);
    }

    public void LoadCLoadCourse(Action? callback = null) => LoadCourse(CourseIndex, callback);

    public void LoadCourseByAccessory(string accessory)
    {
        if (mapNameField != MapNames.StudyMap)
            app.audioManager.PlaySFXOnClickCourseItem();
        FetchCourse(accessory, null);
    }

    /// <summary>Adds the songs of some courses of the current map to a list, as their replies arrive.</summary>
    public void SearchMusic(List<int> courseOrderList, List<MusicInfo> result) => VisitSongs(courseOrderList, song =>
    {
        result.Add(song);
        Logger.Log("debug", $"向所有歌曲信息列表中加入歌曲信息： {song.musicInfo.chineseName}");
    });

    public void SearchMusic(string searchName, List<int> courseOrderList) => VisitSongs(courseOrderList, song =>
    {
        if (song.musicInfo.chineseName.Contains(searchName))
            Logger.Log("debug", song.musicInfo.chineseName);
    });

    static Http_listOneWithUnlock CourseRequest(string courseId) =>
        new() { courseId = courseId, userId = ServerInterface.getUserId() };

    void RebuildMaps(JsonTree mapList)
    {
        maps = [];
        mapStates = [];
        MapsInstrument = GlobalData.CurrentInstrument;
        navigation++;
        openedCourses.Clear();
        foreach (var entry in mapList["payload"]["maps"])
        {
            maps[entry["name"].Text] = new VeskMap(entry["hasNewSong"].AsBool) { id = entry["_id"].Text };
            mapStates[entry["name"].Text] = new MapState();
        }
    }

    void FetchMap(string mapName, Action<Json_listByMapIdWithUnlock> then)
    {
        var request = ++navigation;
        var left = mapNameField;
        if (GetMapData(mapName) is not { } map || GetMapState(mapName) is not { } state)
        {
            Abandon($"There is no map {mapName}.");
            return;
        }
        EnterMap(mapName);
        var userId = ServerInterface.getUserId();
        Ask(new Http_listByMapIdWithUnlock { mapId = map.id, userId = userId }, reply =>
        {
            if (userId != ServerInterface.getUserId())
                return;
            map.SetData(reply);
            state.SetState(reply);
            if (request == navigation)
                then(reply);
        }, () =>
        {
            // The learner stays where they are, and the screen there goes by the map.
            if (request == navigation)
                mapNameField = left;
        });
    }

    // Whoever goes to a map has left the favourites, on whatever way.
    void EnterMap(string mapName)
    {
        mapNameField = mapName;
        GlobalData.isCollectionPanel = false;
    }

    void OpenMapScreen()
    {
        app.canvasManager.SwitchToMapPanel();
        if (app.canvasManager.ReturnTopPanel()?.panelTag != CanvasManager.PanelOfMap(mapNameField))
            Abandoned?.Invoke();
    }

    void OpenCourseScreen()
    {
        var top = app.canvasManager.ReturnTopPanel();
        app.canvasManager.SwitchToCoursePanel();
        if (app.canvasManager.ReturnTopPanel() == top)
            Abandoned?.Invoke();
    }

    void FetchCourse(string? courseId, Action? callback)
    {
        var request = ++navigation;
        if (courseId is null || GetCourseData(mapNameField, CourseIndex) is not { } course || GetCourseState() is not { } state)
        {
            Abandon($"There is no course {CourseIndex} on {mapNameField}.");
            return;
        }
        Ask(CourseRequest(courseId), reply =>
        {
            course.SetData(reply);
            state.SetState(reply);
            if (request != navigation)
                return;
            if (callback != null)
                callback();
            else if (state.isEnabled || course.type is CourseType.PracticeIsland or CourseType.PlayIsland || AwaitsUnlock(course))
                OpenCourseScreen();
            else
                app.canvasManager.PushPanel(VeskPanel.SpoilerPanel);
        });
    }

    bool AwaitsUnlock(VeskCourse course) =>
        mapNameField == MapNames.StudyMap && newEnabledCourses.Exists(opened => ServerText.Int(opened.order) == course.order);

    void VisitSongs(List<int> courseOrders, Action<MusicInfo> visit)
    {
        foreach (var order in courseOrders)
        {
            CourseIndex = order;
            if (GetCourseData(mapNameField, order) is { } course)
                CourseRequest(course.id).Send(reply => reply.lessons.ForEach(lesson => visit(new MusicInfo(order, lesson))));
        }
    }

    // A failure shows its usual box, and whoever has locked the screen for the reply gets to know.
    void Ask<T>(HttpOperate<T> request, Action<T> onReply, Action? onFailure = null) where T : class, new() =>
        request.Send(onReply, () =>
        {
            onFailure?.Invoke();
            Abandoned?.Invoke();
        });

    void Abandon(string reason)
    {
        AppLog.Error(reason);
        Abandoned?.Invoke();
    }
}
