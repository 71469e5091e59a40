/*
 * Keeps the pieces of a map in arrays in which one course order addresses its background, line,
 * _Zhuangshi piece and station. OnCreate fills the arrays and must run before Init, which wires
 * the level signs and paints everything from the learner's data. SetLockStatus paints a single
 * course, at once for UpdateCourseItems or with tweens for the unlock sequences. Subclasses decide
 * how station and level buttons are switched and where the unlock sounds lie.
 */
namespace Vesk.App.Learning;

/// <summary>Paints the learner's progress on a study map, and plays the unlock of a level and of a course.</summary>
public abstract partial class StudyCourseUnlockController : VeskElement
{
    // On the intermediate guitar map this station lights a second background piece.
    const int TwinStation = 6;
    /// <summary>
    /// An index into the backgrounds, painted in the same colour as the station's own piece.
    /// </summary>
    const int TwinPiece = 19;

    public float animDuration = 1;
    public Color bgEnabledColor = Color.White;
    public Color lineEnabledColor = Color.White;
    public Color zhuangshiEnabledColor = Color.White;
    public Color bgLockedColor = new(0.66f, 0.66f, 0.66f);
    public Color lineLockedColor = Color.White.WithAlpha(0);
    public Color zhuangshiLockedColor = Color.White.WithAlpha(0);

    protected Button[] lvBtns = [];
    protected CourseItem[] courseItemsArr = [];
    protected SpriteAtlas? stationSprites;
    protected SpriteAtlas? lvSprites;

    StudyMapManager mapManager = null!;
    Node[] bgTransArr = [];
    Node[] lineImagesArr = [];
    Node[] zhuangshiTransArr = [];
    MapCompanion? companion;

    /// <summary>
    /// AccordingToData follows the learner's progress; the other two override it for all courses
    /// and signs alike.
    /// </summary>
    public enum UpdateCourseItemType { AccordingToData = 0, AllEnable = 1, AllLock = 2 }

    protected abstract string UnlockBundlePath { get; }

    /// <summary>
    /// Without a user or a level this is 0, which still opens sign 0.
    /// </summary>
    int CurrentLevel => app.userManager.me?.MyLevel?.levelNum ?? 0;

    public void Init(StudyMapManager manager)
    {
        mapManager = manager;
        foreach (var (order, sign) in lvBtns.Index())
            sign.OnClick.Add(() => OnLevelButtonClick(order));
        UpdateCourseItems(UpdateCourseItemType.AccordingToData, isAnim: false);
    }

    /// <param name="isAnim">Has no effect: the whole map is always painted at once.</param>
    public void UpdateCourseItems(UpdateCourseItemType type, bool isAnim)
    {
        SetLevelButtonStatus(CurrentLevel, type);
        for (var order = 0; order < app.playgroundManager.GetCourseCount(); order++)
        {
            // A course without a stored state counts as locked.
            var isOpen = Shows(type, app.playgroundManager.GetCourseState(GetInstrumentMapName(), order)?.isEnabled == true);
            SetLockStatus(order, isOpen, isAnim: false);
        }
        // LearnersCourse takes the last of the controller's stations and throws when it has none,
        // so with a companion on the map the move controller must be initialised before this.
        companion?.StandAt(courseItemsArr[mapManager.mapMoveController!.LearnersCourse].Node);
    }

    public void SetLevelButtonStatus(int curLevel, UpdateCourseItemType type)
    {
        // Level 2 opens signs 0, 1 and 2 and leaves 3 locked.
        for (var order = 0; order < lvBtns.Length; order++)
            EnableLevelBtn(order, Shows(type, curLevel >= order));
    }

    public void SetLockStatus(int order, bool isEnabled, bool isAnim)
    {
        // The shortest array sets the bound, so no access below can miss: with lengths 20, 18, 19
        // and 18 the last valid order is 17.
        int[] counts = [bgTransArr.Length, lineImagesArr.Length, zhuangshiTransArr.Length, courseItemsArr.Length];
        if (order < 0 || order >= counts.Min())
        {
            AppLog.Error($"课程order越界 order:{order}");
            return;
        }
        var ground = isEnabled ? bgEnabledColor : bgLockedColor;
        Paint(bgTransArr[order], ground, isAnim);
        if (order == TwinStation && GlobalData.IsGuitar && GlobalData.IsIntermediate && bgTransArr.Length > TwinPiece)
            Paint(bgTransArr[TwinPiece], ground, isAnim);
        Paint(lineImagesArr[order], isEnabled ? lineEnabledColor : lineLockedColor, isAnim);
        Paint(zhuangshiTransArr[order], isEnabled ? zhuangshiEnabledColor : zhuangshiLockedColor, isAnim);
        courseItemsArr[order].Init(order);
        EnableStationBtn(order, isEnabled);
        DressStation(order, isEnabled, isAnim);
    }

    public void OnLevelButtonClick(int order)
    {
        // Stored before the panel is pushed, so the chosen level is in place when it opens.
        StoredSettings.SetInt(LevelSpoilerPanel.LevelKey, order);
        app.canvasManager.PushPanel(VeskPanel.LevelSpoilerPanel);
        TallyoSender.Send_Click(Funnels.CourseEvent, "点击Level站牌");
    }

    protected static void ShowInNativeSize(Image image, Sprite? sprite)
    {
        image.Sprite = sprite;
        image.SetNativeSize();
    }

    protected abstract void EnableStationBtn(int idx, bool enable);

    protected abstract void EnableLevelBtn(int idx, bool enabled);

    protected virtual string GetInstrumentMapName() => MapName.StudyMap;

    protected virtual AudioClip? LoadUnlockAudio(int courseOrder)
    {
        // The clip is named by the course order, such as "7"; if the bundle cannot be had, the
        // result is null.
        var clip = ResLoader.LoadABWithDependencies(UnlockBundlePath)?.Load<AudioClip>($"{courseOrder}");
        ResLoader.UnloadABLater(UnlockBundlePath);
        return clip;
    }

    protected override void OnCreate()
    {
        var loader = Node.Require<ObjectLoader>();
        // The keyboard uses the names without a prefix in both grades.
        var grade = GlobalData.IsIntermediate && !GlobalData.IsKeyboard ? "InterMediate" : "";
        stationSprites = loader.GetObject($"{grade}stationsprites") as SpriteAtlas;
        lvSprites = loader.GetObject($"{grade}lvsprites") as SpriteAtlas;
        // Numbered sorts by the number in the name, so 10 comes after 9. Index and name agree only
        // if the numbers run from 0 without a gap, a name that is no number throws, and a missing
        // container adds nothing.
        bgTransArr = Numbered("_Bgs");
        lineImagesArr = Numbered("_Lines");
        // Both containers share one numbering: 0 and 2 in the first and 1 in the second become 0,
        // 1, 2.
        zhuangshiTransArr = Numbered("_Zhuangshi", "_ZhuangshiFront");
        courseItemsArr = [.. Numbered("_Pivots").Select(station => station.Require<CourseItem>())];
        lvBtns = [.. Numbered("_LevelBtns").Select(sign => sign.Require<Button>())];
        companion = Node.GetBelow<MapCompanion>();
    }

    /// <summary>
    /// With the data overridden, only AllEnable shows as open, so AllLock yields false.
    /// </summary>
    static bool Shows(UpdateCourseItemType type, bool byData) =>
        type == UpdateCourseItemType.AccordingToData ? byData : type == UpdateCourseItemType.AllEnable;

    /// <summary>The children of some containers, each at the index that its name gives.</summary>
    Node[] Numbered(params string[] containers) =>
        [.. containers.SelectMany(name => Node.Find(name)?.Children ?? []).OrderBy(child => int.Parse(child.Name))];

    void Paint(Node piece, Color color, bool isAnim)
    {
        // Colours the graphics found below the piece, so one made of several pictures changes as a
        // whole.
        foreach (var graphic in piece.GetAllBelow<Graphic>())
        {
            if (isAnim)
                graphic.TweenColor(color, animDuration);
            else
                graphic.Color = color;
        }
    }

    void DressStation(int order, bool isOpen, bool isAnim)
    {
        var station = courseItemsArr[order].Node;
        var view = station.Get<StationView>();
        view?.Show(app.playgroundManager.GetCourseData(GetInstrumentMapName(), order)?.chineseName ?? "", isOpen);
        // Only an animated opening moves the companion from here; a full repaint places it once at
        // the end with StandAt.
        if (isOpen && isAnim)
        {
            view?.Pop();
            companion?.HopTo(station, animDuration);
        }
    }
}
