/*
 * Builds the map of albums and keeps its layout in step with the screen size. OnOpen sets up the
 * widgets and calls ShowAlbums, at once if the map data is loaded or else when loading ends.
 * ShowAlbums makes the cards by group and then calls Arrange, which places them and hands the
 * section positions to the dial. Arrange runs again on each resize and moves the existing cards,
 * so it relies on the groups staying as MakeCards left them. The scroll height outlives the panel
 * in the shared Visit.
 */
using Vesk.App.Guidance;
using Vesk.App.Learning;
using SnapParam = Vesk.App.Worlds.DragAndNotifyStep.SnapParam;

namespace Vesk.App.Worlds;

/// <summary>All albums of the play world on one page, in groups; the new ones stand in front as well.</summary>
public sealed class PlayMapPanel : Panel
{
    const string PageName = "演奏世界map";

    const float horizontalDistance = 28;
    const float verticalDistance = 28;
    const float BelowLabel = 13;
    const float AboveLabel = 43;
    const float ScreenWidth = 1920;

    /// <summary>The widgets of the top bar move up to the edge, since there are no biscuits here.</summary>
    const float BiscuitsWidth = 242;

    static readonly Vector2 firstItemPosition = new(76, -275);

    public AudioClip? bgClip;

    /// <summary>
    /// Empty until the cards are made, which OnRequestAbandoned takes as a sign that there is
    /// nothing to show. The new albums are the first entry.
    /// </summary>
    readonly List<(Node Label, string Text, List<PlayCourseItem> Cards)> groups = [];

    Node _contents = null!;
    Vector2 dialScale;
    AvatarWidgetView avatarWidget = null!;
    MenuWidgetView_Map menuWidget = null!;
    GiftBagWidgetView giftBagWidget = null!;

    public static PlayMapPanel? instance => Stage.Current.Live<PlayMapPanel>();

    /// <summary>The card of each album, in the albums' order; the copies among the new ones are not in it.</summary>
    public List<PlayCourseItem> musicStyleCardList { get; } = [];

    Node Dial => Node["_Level"];

    public override void OnOpen()
    {
        Tallyo.PageBegin(PageName);
        app.audioManager.PlayMusic(bgClip);
        app.canvasManager.wishOrCollectionLastPanel = app.canvasManager.profileSwitchToTarget = panelTag;
        _contents = Node["PlayMap/Scroll View/Viewport/Content"];
        // Kept unscaled, because Arrange always scales from this value; scaling the current one
        // would add up over several resizes.
        dialScale = Dial.Scale;
        CreateWidgets();
        var playground = app.playgroundManager;
        playground.MapName = MapName.PlayMap;
        if (playground.GetMapData(MapName.PlayMap) is { isLoaded: true })
            ShowAlbums();
        else
            playground.ChangeCourseLoadMap(MapName.PlayMap, ShowAlbums);
    }

    public override void OnClose()
    {
        Tallyo.PageEnd(PageName);
        app.audioManager.StopMusic();
        Stage.Shared<Visit>().Height = _contents.Y;
    }

    public override void OnFrozen()
    {
        base.OnFrozen();
        avatarWidget.Hide();
        menuWidget.Hide();
    }

    public override void OnResume()
    {
        base.OnResume();
        avatarWidget.Show();
        menuWidget.Show();
        giftBagWidget.Show();
    }

    public List<int> getAllMusicStyleCardOrder() => musicStyleCardList.ConvertAll(card => card.getOrder);

    public void CheckCardAndClick(int courseIdex) =>
        musicStyleCardList.Find(card => card.getOrder == courseIdex)?.GuideButtonClick();

    protected override void OnCreate()
    {
        app.playgroundManager.Abandoned += OnRequestAbandoned;
        Stage.Screen.Resized += Arrange;
    }

    protected override void OnDestroy()
    {
        // The manager may already be gone when the panel is destroyed, hence the conditional
        // access. Both handlers are removed so that neither event calls a destroyed panel.
        Stage.Live<PlaygroundManager>()?.Abandoned -= OnRequestAbandoned;
        Stage.Screen.Resized -= Arrange;
    }

    void OnSongsClick() => app.canvasManager.SwitchPanel(VeskPanel.SongBookIndexPanel);

    void OnRequestAbandoned()
    {
        // Once albums are on the page, an abandoned request leaves the learner there.
        if (groups.Count == 0)
            Leave();
    }

    void ShowAlbums()
    {
        // The map may finish loading after the panel has been destroyed.
        if (IsDestroyed)
            return;
        MakeCards();
        Arrange();
        Node.Require<SearchMusicWidget>("SearchMusicWidget").Init(this);
        // A pending guide moves the map itself, so the stored height is restored only without one,
        // and only on the way back from an album.
        if (GuideManager.IsPending(NavigationProgressDefine.playmap1))
            app.guideManager.GuideItem.Maps.PlayMapPanelGuide1(Node.Require<PlayMapMoveControl>("PlayMap").MoveToTargetY);
        else if (app.canvasManager.lastSwitchPanel == VeskPanel.PlayCoursePanel)
            _contents.Y = Stage.Shared<Visit>().Height;
    }

    void MakeCards()
    {
        var path = $"{GlobalData.CurrentInstrument}/playmappanel/imgs";
        var archive = ResLoader.LoadABWithDependencies(path);
        var sizes = JsonTree.Parse(archive?.Load<TextAsset>("playdata")?.Text)["sizes"];
        var map = app.playgroundManager.GetMapData(MapName.PlayMap)!;
        List<VeskCourse> courses = [.. Enumerable.Range(0, map.GetCourseCount()).Select(order => map.GetCourseData(order)!)];

        AddGroup("new_lessons_label", "000701", courses.Where(course => course.isNewLesson));
        // The first matching flag decides: an album marked both isImprove and isThrum goes to
        // group 2, and one with no flag to group 1. New albums are sorted in here too, so they get
        // a second card.
        var rest = courses.ToLookup(course => course.isImprove ? 2 : course.isThrum ? 3 : course.isMusicality ? 4 : 1);
        AddGroup("music_style_label", "000702", rest[1]);
        AddGroup("improve_label", "000703", rest[2].Reverse());
        AddGroup("thrum_label", "000704", rest[3].Reverse());
        AddGroup("musicality_label", "000705", rest[4].Reverse());
        // Skipping one group leaves out the cards of the new albums, which works only while that
        // group is added first.
        musicStyleCardList.AddRange(groups.Skip(1).SelectMany(group => group.Cards).OrderBy(card => card.getOrder));
        // The template is hidden but not removed, since Arrange still reads its size.
        _contents["0"].Active = false;
        ResLoader.UnloadABLater(path);

        void AddGroup(string label, string textId, IEnumerable<VeskCourse> members) =>
            groups.Add((_contents[label], StrRes.GetText(textId), [.. members.Select(MakeCard)]));

        PlayCourseItem MakeCard(VeskCourse course)
        {
            var card = _contents["0"].Clone(_contents).Require<PlayCourseItem>();
            card.Init(course.order, course, archive, sizes);
            return card;
        }
    }

    /// <summary>
    /// Puts the cards in rows below the labels of their groups, two short groups side by side, and scenery beside a row that is not
    /// full.
    /// </summary>
    void Arrange()
    {
        var free = _contents["Free"];
        var scenery = _contents["Scenery"].Children;
        free.DestroyChildren();
        Dial.Scale = dialScale * Math.Min(1, app.canvasManager.canvasRtf.Width / ScreenWidth);
        var size = _contents["0"].Size;
        // The last column needs no gap after it, so one gap is added to the width. With contents
        // 1800 wide and cards of 300, 1752 / 328 gives 5 columns; a very narrow page still gets 1.
        var columns = Math.Max(1, (int)((_contents.Width - firstItemPosition.X + horizontalDistance) / (size.X + horizontalDistance)));
        var sections = new List<SnapParam>();
        var top = firstItemPosition.Y;
        List<(Node Label, string Text, List<PlayCourseItem> Cards)> rest = [.. groups.Where(group => group.Cards.Count > 0)];
        groups.ForEach(group => group.Label.Active = group.Cards.Count > 0);
        while (rest.Count > 0)
        {
            // With 5 columns, groups of 2 and 3 cards share a row, whereas groups of 3 and 4 do
            // not, and the first is then laid out alone over as many rows as it needs.
            var shown = rest.Take(2).Sum(group => group.Cards.Count) <= columns ? rest.Take(2).ToList() : [rest[0]];
            rest.RemoveRange(0, shown.Count);
            // Heights run downwards as negative numbers. A label at -1500 on a canvas 1080 high
            // gives 960, the scroll at which it stands half a canvas below the top; SetLocations
            // clamps the values and sets the first to 0.
            sections.Add(new(-top - app.canvasManager.canvasRtf.Height / 2, string.Join('\n', shown.Select(group => group.Text))));
            var firstRow = top - shown[0].Label.Height - BelowLabel;
            var taken = 0;
            foreach (var (label, _, cards) in shown)
            {
                // Read before the group's cards are placed, so the label stands over its first
                // card; after a group of 2, the next label is at the third column.
                label.AnchoredPosition = new(PlaceOf(taken).X, top);
                foreach (var card in cards)
                    card.Node.AnchoredPosition = PlaceOf(taken++);
            }
            // With 5 columns and 7 cards, cells 7 to 9 are filled; a full row gets nothing. The
            // growing child count makes the scenery pieces take turns.
            for (; taken % columns > 0; taken++)
                scenery[free.ChildCount % scenery.Count].Clone(free).AnchoredPosition = PlaceOf(taken);
            // The filled-up count makes cell taken - 1 the end of the last row, so the next labels
            // start below it.
            top = PlaceOf(taken - 1).Y - size.Y - AboveLabel;

            // Cells count from 0, row by row: with 5 columns, cell 7 is the third column of the
            // second row.
            Vector2 PlaceOf(int cell) => new(firstItemPosition.X + cell % columns * (size.X + horizontalDistance),
                firstRow - cell / columns * (size.Y + verticalDistance));
        }
        _contents.Height = -top;
        if (sections.Count > 0)
            _contents.Require<DragAndNotifyStep>().SetLocations(sections);
    }

    void CreateWidgets()
    {
        avatarWidget = LoadWidget<AvatarWidgetView>("AvatarWidget");
        avatarWidget.HideBg();
        var pickCoinWidget = LoadWidget<PickCoinWidgetView>("PickCoinWidget");
        giftBagWidget = LoadWidget<GiftBagWidgetView>("GiftBagWidget");
        pickCoinWidget.Node.X += BiscuitsWidth;
        giftBagWidget.Node.X += BiscuitsWidth;
        menuWidget = LoadWidget<MenuWidgetView_Map>("MenuWidget_Map");
        LoadHelper.GetGameObjectInstance("Widget/SearchMusicWidget", Node);
        avatarWidget.Show();
        giftBagWidget.Show();
        menuWidget.Show();
    }

    T LoadWidget<T>(string name) where T : WidgetViewBase =>
        LoadHelper.LoadGameObjectAndGetScript<T>($"Widget/{name}", Node);

    sealed class Visit
    {
        /// <summary>How far down the map the learner was.</summary>
        public float Height;
    }
}
