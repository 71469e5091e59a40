using Vesk.App.Guidance;
using Vesk.App.Store;

namespace Vesk.App.Learning;

/// <summary>The study plan: a tile for each day, the lessons of the current one, and the button that leads to them.</summary>
public sealed class StudyPlanPanel : Panel
{
    const int MostColumns = 10;
    const int FewestColumns = 5;
    const int MostDaysInThreeRows = 21;
    const float KeyGap = 4;

    public StudyPlanEntryItem entryItem = null!;
    public TextLengthControl lessonNamesText = null!;
    public Node itemsParent = null!;
    public Button bigBagButton = null!;
    public Text summaryText = null!;
    public PlanNeck neck = null!;

    public VeskStudyPlan plan => app.userManager.plan;

    public bool IsOverHome => app.canvasManager.Contains(VeskPanel.TopPanel);

    public bool IsOverMap => app.canvasManager.Contains(VeskPanel.StudyMapPanel);

    static string PageName => $"我的课时界面-{GlobalData.CurrentInstrument}";

    public override void OnOpen()
    {
        Tallyo.PageBegin(PageName);
        if (IsOverHome)
            TallyoSender.Send_Click("首页-今日课程-打开");
        if (IsOverMap)
        {
            GuideManager.MarkDone(NavigationProgressDefine.studyMapTeaching);
            LogSender.Send_Navigation("StudyPlanNavigation");
        }
        ChangeCourseSetBgColor();
        app.userManager.OnLoadPlan += OnLoadPlan;
        Http_LogEvent.LogEventToServer("enterStudyPlanPanel", Protocol.Fields.NullText);
        LoadPlan();
        Listen<NewDayMessage>(_ => LoadPlan());
        Listen<PurchaseMessage>(_ => LoadPlan());
    }

    public override void OnClose()
    {
        Tallyo.PageEnd(PageName);
        app.userManager.OnLoadPlan -= OnLoadPlan;
    }

    public void ChangeCourseSetBgColor()
    {
        var (head, foot, finished, heading) = (GlobalData.CurrentInstrument, GlobalData.IsIntermediate) switch
        {
            (Instrument.Guitar, true) => (0x1E2452, 0x86ABFF, 0x87ACFF, 0xFFFFFF),
            (Instrument.Ukulele, false) => (0x2F4A96, 0xFFDDBF, 0x80CDF8, 0xF3C641),
            (Instrument.Ukulele, true) => (0x0C9463, 0xFFEBB7, 0xC2E486, 0xFFFEFF),
            (Instrument.Keyboard, _) => (0x3A4280, 0xC7D9DD, 0xF17A24, 0xF3C641),
            _ => (0x1C2451, 0x82CDF7, 0x80CDF8, 0xFFFFFF),
        };
        neck.Node.Active = Node["Board/Bg/Wood"].Active = !GlobalData.IsKeyboard;
        Tint("Board/Bg/Image3", head);
        Tint("Board/Bg/Image2", foot);
        Tint("Board/Bg/Image4", foot);
        Tint("Board/Hint/Finished", finished);
        Tint("Board/Text", heading);

        void Tint(string path, int rgb) => Node.Require<Graphic>(path).Color = Color.Rgb(rgb);
    }

    public void LoadPlan()
    {
        if (plan.IsStale)
            Need(UserManager.PlanRequest, app.userManager.TellPlan);
        else
            Init();
    }

    public void OnLoadPlan(Json_ListOneStudyPlanbyNameAndUserId data)
    {
        plan.SetData(data);
        Init();
    }

    public void Init()
    {
        var giftText = (GlobalData.IsGuitar, GlobalData.IsIntermediate) switch
        {
            (true, false) => "302702",
            (true, true) => "302703",
            (false, false) => "302704",
            (false, true) => "302706",
        };
        bigBagButton.Node.Require<Text>("Text").Value = StrRes.GetText(giftText).Replace("\n", "");
        bigBagButton.Node.Active = !plan.isOwned;
        var days = plan.planDaysList ?? [];
        var finished = days.Count(day => day.status == VeskPlanDay.Status.Finished);
        summaryText.Value = StrRes.Format("991901", days.Count, finished);
        itemsParent.DestroyChildren();
        foreach (var (index, day) in days.Index())
        {
            var tile = LoadHelper.LoadGameObjectAndGetScript<StudyPlanDayItem>(
                GlobalData.IsKeyboard ? "StudyPlan/StudyPlanKeyItem" : "StudyPlan/StudyPlanDayItem", itemsParent);
            tile.Init(day, isTargetDay: day == plan.targetPlanDay && !plan.IsDone);
            if (plan.seenDays < finished)
                tile.MoveBird(fromHere: index == plan.seenDays);
        }
        FitTiles(days.Count);
        neck.Play(plan.seenDays > finished ? finished : plan.seenDays, finished);
        plan.seenDays = finished;
        Node.Require<Text>("Board/Text").Value = StrRes.GetText(plan.IsDone ? "991905" : "991903");
        if (plan.IsDone)
            lessonNamesText.SetMultiRowTextWithEllipsis(StrRes.GetText(VeskStudyPlan.EndTextId), 2);
        else
            UpdateLessonsNameText(plan.currentPlanDay);
        entryItem.Init(this);
    }

    public void UpdateLessonsNameText(VeskPlanDay? planDay)
    {
        var names = planDay?.lessons.Select(lesson => $"{KindOf(lesson)}[{lesson.chineseName}]") ?? [];
        lessonNamesText.SetMultiRowTextWithEllipsis(string.Join(", ", names), 2);
    }

    public void OnBigBagClick()
    {
        var overHome = IsOverHome;
        var overMap = IsOverMap;
        var onStudyMap = MapName.IsStudyMap(app.playgroundManager.MapName);
        PopMe();
        GiftBagPanel.Open();
        LogSender.Send_Pakage(
            overHome ? "我的课时-Home" : onStudyMap ? $"我的课时-StudyMap-{GlobalData.CurrentCourseGrade}" : "", "主动访问");
        TallyoSender.Send_Event_Key_Value(TallyoEventID.Package, "initiativeClick", "我的课时");
        if (GlobalData.IsKeyboard && (overHome || overMap))
            TallyoSender.Send_Entry(TallyoEventID.ProsonalPeriod, overHome ? "我的课时-首页" : "我的课时-StudyMap");
    }

    // A short plan has fewer and larger tiles, so that it fills the board as a long one does.
    void FitTiles(int dayCount)
    {
        var grid = itemsParent.Require<GridLayoutGroup>();
        if (GlobalData.IsKeyboard)
        {
            grid.Spacing = grid.Spacing with { X = KeyGap };
            grid.Padding = grid.Padding with { Left = grid.Padding.Right };
        }
        var rows = Math.Max(dayCount > MostDaysInThreeRows ? 4 : 3, (dayCount + MostColumns - 1) / MostColumns);
        grid.Columns = Math.Clamp((dayCount + rows - 1) / rows, FewestColumns, MostColumns);
        var room = itemsParent.Parent!.Size - new Vector2(grid.Padding.Horizontal, grid.Padding.Vertical);
        grid.CellSize = (room + grid.Spacing) / new Vector2(grid.Columns, rows) - grid.Spacing;
        foreach (var (index, tile) in itemsParent.GetAllBelow<StudyPlanDayItem>().Index())
            tile.FitTo(grid.CellSize.X, index % grid.Columns);
        neck.Lay(grid, rows);
    }

    static string KindOf(VeskPlanLesson lesson) => lesson.type.ToLowerInvariant() switch
    {
        "video" => StrRes.GetText("300308"),
        "practice" => StrRes.GetText("300309"),
        "game" => StrRes.GetText("300310"),
        _ => "",
    };
}
