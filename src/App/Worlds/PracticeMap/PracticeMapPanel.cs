/*
 * Builds the map of the current grade from a template and a data file, and remembers how far each
 * grade was scrolled. OnOpen calls OpenInitialize, which instantiates the map, lets LoadOneByOne
 * place the rooms and then scales everything in FitScreen; if the course data isn't loaded yet,
 * the map is at first empty and ReloadMap replaces it. The fields scrollRect, rooms and sections
 * belong to the map now on screen and are set anew with each one.
 */
using Vesk.App.Guidance;
using Vesk.App.Learning;

namespace Vesk.App.Worlds;

/// <summary>The screen of the practice world: the courses of the current grade as rooms in two columns.</summary>
public sealed partial class PracticeMapPanel : GradeMapPanel
{
    const string MapNode = "PracticeMap";

    const float MapWidth = 2338;

    /// <summary>The map fills a screen of this width; on a wider one it would show too few rooms at once.</summary>
    const float ScreenWidth = 1920;

    static readonly string[] SectionTexts = ["400801", "400802", "400803"];

    /// <summary>
    /// Filled by LoadOneByOne with the depth and name of each section's first room, and passed on
    /// by FitScreen.
    /// </summary>
    readonly List<DragAndNotifyStep.SnapParam> sections = [];

    ScrollView scrollRect = null!;
    Visit visit = null!;
    PracticeCourseItem[] rooms = [];

    protected override string World => MapName.PracticeMap;

    protected override string PageName => $"练习地图_{GlobalData.CurrentInstrument}";

    protected override string PrimaryMusic => "PracticeMapPanelbg";

    /// <summary>
    /// Can be null or not yet loaded, so callers check isLoaded before they count courses.
    /// </summary>
    VeskMap? Map => app.playgroundManager.GetMapData(MapName.PracticeMap);

    /// <summary>
    /// Null leaves the template's own colours in place.
    /// </summary>
    static Color? Tint => (GlobalData.CurrentInstrument, GlobalData.CurrentCourseGrade) switch
    {
        (Instrument.Guitar, CourseGrade.Primary) => Color.Parse("#4BB3E5"),
        (Instrument.Guitar, CourseGrade.Intermediate) => Color.Parse("#4B78F6"),
        (Instrument.Ukulele, CourseGrade.Primary) => Color.Parse("#0F8444"),
        (Instrument.Ukulele, CourseGrade.Intermediate) => Color.Parse("#FF6E00"),
        _ => null,
    };

    public static PracticeMapPanel? GetInstance() => Stage.Current.Live<PracticeMapPanel>();

    /// <summary>The next visit begins at the top.</summary>
    public static void ResetLastClosePos() => Visits.Last<Visit>().Heights.Clear();

    public override void OnOpen()
    {
        ReportEntry();
        visit = Visits.Last<Visit>();
        // Whoever comes by the map goes back to it.
        app.isClickMatchPracticeBtn = false;
        app.playgroundManager.MapName = MapName.PracticeMap;
        OpenInitialize();
        CreateWidgets();
        // The way back from the learner's room can lead to another grade than the way there.
        if (Map is not { isLoaded: true })
            ReloadMap();
        // The guide gets the function that moves the map in from above, so the remembered height
        // is applied only without it. A grade without an entry starts at 0, the top.
        if (GuideManager.IsPending(NavigationProgressDefine.practicemap1))
            app.guideManager.GuideItem.Maps.PracticeMapPanelGuide1(Node.Require<PracticeMoveControl>(MapNode).MoveToTargetY);
        else
            scrollRect.Content!.Y = visit.Heights.GetValueOrDefault(ShownGrade);
        app.canvasManager.wishOrCollectionLastPanel = app.canvasManager.profileSwitchToTarget = panelTag;
    }

    public override void OnClose()
    {
        base.OnClose();
        // Stored under the grade on display, so each grade gets its own height back at the next
        // visit.
        visit.Heights[ShownGrade] = scrollRect.Content!.Y;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Stage.Screen.Resized += FitScreen;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The screen outlives this panel; a handler left behind would go on scaling a destroyed
        // map.
        Stage.Screen.Resized -= FitScreen;
    }

    protected override void Update() => FollowScrolling();

    protected override void OnRequestAbandoned()
    {
        base.OnRequestAbandoned();
        // Without rooms there is no map to stay on, so the panel is left; otherwise the learner
        // keeps the one that is there.
        if (rooms.Length == 0)
            Leave();
    }

    protected override void ReplaceMap()
    {
        Node[MapNode].Destroy();
        OpenInitialize();
    }

    void ReportEntry()
    {
        var grade = GlobalData.IsPrimary || GlobalData.IsIntermediate ? Funnels.Grade : "";
        Funnels.Report(TallyoKey.Map, ("学习访问地图练习世界", "从首页进来的"), ("学习访问地图第二步", $"practice-{grade}"));
        GuideFunnel.PracticeMap.Report($"practice-{Funnels.Grade}");
        TallyoSender.Send_Entry(TallyoEventID.PracticeMap, "进入练习地图");
        Tallyo.PageBegin(PageName);
    }

    /// <summary>Makes the map of the current grade.</summary>
    void OpenInitialize()
    {
        var archive = $"{GlobalData.CurrentInstrument}/configs/practicemappanel".ToLowerInvariant();
        var map = ResLoader.LoadABWithDependencies(archive)!.Load<Template>(MapNode)!.Instantiate(Node);
        map.SiblingIndex = 1;
        ResLoader.UnloadABLater(archive);
        scrollRect = map.Require<ScrollView>("Scroll View");
        // Must come before FitScreen, which hands over the sections collected here.
        LoadOneByOne();
        FitScreen();
        if (Tint is { } tint)
            map.Require<Image>("_Level/lv_bg_frame").Color = map.Require<Image>("_Level/fk").Color = tint;
        PlayMusic();
    }

    void FitScreen()
    {
        var screen = app.canvasManager.canvasRtf.Size;
        // On a screen of 1920 by 1080 the share is 1 and the scale 1920 / 2338, about 0.82. At a
        // width of 960 both are halved; at 2400 the share stays 1, so the map grows no wider.
        var share = Math.Min(1, screen.X / ScreenWidth);
        var scale = share * ScreenWidth / MapWidth;
        scrollRect.Node.SetScale(scale);
        // The height is divided by the scale so that the scaled view fills the screen again: 1080
        // / 0.82 is about 1315.
        scrollRect.Node.Size = new(MapWidth, screen.Y / scale);
        Node["_Level"].SetScale(share);
        scrollRect.Content!.Require<DragAndNotifyStep>().SetLocations(sections);
    }

    void LoadOneByOne()
    {
        var path = $"{GlobalData.CurrentInstrument}/practicemappanel/{GlobalData.CurrentCourseGrade}/data";
        var archive = ResLoader.LoadABWithDependencies(path);
        var data = JsonTree.Parse(archive?.Load<TextAsset>("practicedata")?.Text);
        var content = scrollRect.Content!;
        // Zero rooms while the course data is missing, so the loop below never reaches Map when it
        // is null.
        var count = Map is { isLoaded: true } map ? map.GetCourseCount() : 0;
        rooms = [.. content.CopyFirstChild(count).Select(room => room.Require<PracticeCourseItem>())];

        var sectionNames = SectionTexts.Select(StrRes.GetText).ToList();
        sections.Clear();
        (float X, float Y)[] columns = [(-564, 20), (348, -256)];
        foreach (var (order, room) in rooms.Index())
        {
            var course = Map!.GetCourseData(order)!;
            // A reference, so that the subtraction below moves the column itself and not a copy.
            // Even orders go to the left column, odd ones to the right, which starts lower.
            ref var column = ref columns[order % 2];
            room.Node.AnchoredPosition = new(column.X, column.Y);
            if (sectionNames.Contains(course.chineseName))
                sections.Add(new(-column.Y, course.chineseName));
            // Y falls as the column grows: after a first room of height 500 the left one stands at
            // 20 - 500 = -480. The section above is noted before this step, while Y is still the
            // room's top.
            column.Y -= room.Init(order, course, archive, data["positions"], data["sizes"]);
        }
        // The deeper column decides: at -1080 and -756 the content is 1080 high.
        content.Height = Math.Max(-columns[0].Y, -columns[1].Y);
        // Only after the loop, because the rooms look up their pictures in this archive.
        ResLoader.UnloadABLater(path);
    }

    sealed class Visit
    {
        /// <summary>How far down each grade's map the learner was.</summary>
        public readonly Dictionary<CourseGrade, float> Heights = [];
    }
}
