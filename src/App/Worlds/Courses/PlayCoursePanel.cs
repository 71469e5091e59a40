/*
 * Shows an album whose songs can be reordered, and remembers the order for later albums. The base
 * OnOpen fills the rows and then calls Arrange, which takes the direction from the shared Status
 * and sorts. Sort writes the choice back to Status, marks the matching button and deals the sorted
 * lessons out to the same rows. The Status also holds the map to which the back button leads.
 */
using Vesk.App.Learning;

namespace Vesk.App.Worlds;

/// <summary>An album of the play world: a record with its songs, which can be sorted by difficulty and by date.</summary>
public sealed class PlayCoursePanel : CourseListPanel
{
    static Status sort => Visits.Last<Status>();

    /// <summary>
    /// The direction the next tap will use; each tap flips it after sorting, while Status keeps the
    /// direction that is on screen.
    /// </summary>
    bool _sortbyDifficultyAsc = true;
    bool _sortByTimeAsc = true;

    protected override string PageName => "专辑内歌曲界面";

    /// <summary>
    /// A lesson order passed as a parameter wins over the latest lesson; OnClose clears the
    /// parameters.
    /// </summary>
    protected override int CurrentLesson =>
        app.canvasManager.getParam()?["lessonIdx"] is { Exists: true } wanted ? wanted.AsInt : base.CurrentLesson;

    public static PlayCoursePanel? GetInstance() => Stage.Current.Live<PlayCoursePanel>();

    /// <summary>Sorts each run of songs by itself: what is no song keeps its place.</summary>
    public static IEnumerable<VeskLesson> SortSongs<TKey>(
        IReadOnlyList<VeskLesson> lessons, Func<VeskSong, TKey> key, bool isAscending)
    {
        for (var i = 0; i < lessons.Count;)
        {
            // For song A, song B, video, song C, the first run is A and B, the video is passed
            // through at its place, and C forms a run of its own.
            var songs = lessons.Skip(i).TakeWhile(lesson => lesson is VeskSong).Cast<VeskSong>().ToList();
            foreach (var song in isAscending ? songs.OrderBy(key) : songs.OrderByDescending(key))
                yield return song;
            i += songs.Count;
            if (i < lessons.Count)
                yield return lessons[i++];
        }
    }

    public override void OnOpen()
    {
        app.canvasManager.wishOrCollectionLastPanel = panelTag;
        // Arriving from any other screen leaves the remembered map as it was, so the way back
        // still leads to a map.
        if (app.canvasManager.lastSwitchPanel is VeskPanel.PlayMapPanel or VeskPanel.SongBookMapPanel)
            sort.Map = app.canvasManager.lastSwitchPanel;
        base.OnOpen();
        Logger.Log("debug", $"count:{itemList.Count}");
        Logger.Log("debug", $"manager.courseState.latestLessonIndex:{courseState.latestLessonIndex}");
    }

    public override void OnClose()
    {
        base.OnClose();
        app.canvasManager.clearParam();
    }

    public override void Launch(CourseListRow row)
    {
        // Set before the base method runs, since that ends by loading the lesson.
        app.playgroundManager.PlayMapLesson = row.lesson;
        app.playgroundManager.PlayMapLessonState = row.state;
        base.Launch(row);
    }

    /// <summary>
    /// Compares grade first, then level, then order: a Primary song of level 3 comes before a song
    /// of another grade at level 1 when ascending.
    /// </summary>
    public void SortByDifficulty() => Sort(
        0, _sortbyDifficultyAsc, song => (song.degree == nameof(CourseGrade.Primary) ? 0 : 1, song.level, song.order));

    public void SortByTime() => Sort(1, _sortByTimeAsc, song => song.updated);

    protected override void OnClickReturnBtn() => app.canvasManager.SwitchPanel(sort.Map);

    protected override void Arrange()
    {
        if (sort.orderIdx == 0)
        {
            _sortbyDifficultyAsc = sort.Asc;
            SortByDifficulty();
        }
        else
        {
            _sortByTimeAsc = sort.Asc;
            SortByTime();
        }
    }

    void OnSortByDifficulty()
    {
        SortByDifficulty();
        _sortbyDifficultyAsc = !_sortbyDifficultyAsc;
        ShowSorted("difficulty");
    }

    void OnSortByTime()
    {
        SortByTime();
        _sortByTimeAsc = !_sortByTimeAsc;
        ShowSorted("date");
    }

    void ShowSorted(string target)
    {
        new LogRequest("ClickSortButton").set("target", target).send();
        TallyoSender.Send_Click($"ClickSortButton-target-{target}");
        scrollController.MoveByLessonOrder(0);
    }

    void Sort<TKey>(int orderIdx, bool isAscending, Func<VeskSong, TKey> key)
    {
        sort.orderIdx = orderIdx;
        sort.Asc = isAscending;
        Node["_states"].ActiveOnly($"sort{orderIdx + 1}");
        Node[$"_sortBtn{orderIdx + 1}"].ActiveOnly(isAscending ? "Asce" : "Desc");
        // The lessons are copied out first, because Show writes new ones into the very rows they
        // are read from.
        Show(SortSongs([.. itemList.Select(row => row.lesson)], key, isAscending));
    }

    /// <summary>What the next album opens with.</summary>
    sealed class Status
    {
        /// <summary>0 by difficulty, 1 by date.</summary>
        public int orderIdx;

        public bool Asc = true;

        /// <summary>The screen from which the learner came.</summary>
        public VeskPanel Map = VeskPanel.SongBookMapPanel;
    }
}
