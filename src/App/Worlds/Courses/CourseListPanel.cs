using Vesk.App.Learning;

namespace Vesk.App.Worlds;

/// <summary>
/// A course of the practice or play world: a column of lessons, and beside it what others made of the one in the focus frame.
/// </summary>
public abstract class CourseListPanel : Panel
{
    public Button button_back = null!;
    public Text titleText = null!;
    public PracticeLessonScrollController scrollController = null!;
    public CourseInfo courseInfo = null!;

    /// <summary>In the order in which they stand.</summary>
    public List<CourseListRow> itemList { get; } = [];

    public VeskCourse courseData { get; private set; } = new();

    public CourseState courseState { get; private set; } = new();

    protected abstract string PageName { get; }

    /// <summary>The order of the lesson to begin with.</summary>
    protected virtual int CurrentLesson => courseState.latestLessonIndex;

    public override void OnOpen()
    {
        Tallyo.PageBegin(PageName);
        // The course is looked up by its map's name, since a song outside the courses has an empty current course.
        var playground = app.playgroundManager;
        courseData = playground.GetCourseData(playground.MapName, playground.CourseIndex) ?? new();
        courseState = playground.GetCourseState() ?? new();
        titleText.Value = courseData.chineseName;
        button_back.OnClick.Add(OnClickReturnBtn);
        itemList.AddRange(Node["Lessons/View Port/Content"].CopyFirstChild(courseData.GetLessonCount())
            .Select(row => row.Require<CourseListRow>()));
        Show(courseData.Lessons.Values.OrderBy(lesson => lesson.order));
        Arrange();
        courseInfo.VideoChanged += () => itemList[scrollController.Focused].UpdateView();
        scrollController.Init(this, Math.Max(itemList.FindIndex(row => row.lesson.order == CurrentLesson), 0));
    }

    public override void OnClose() => Tallyo.PageEnd(PageName);

    public void onFocusItem(int idx)
    {
        courseInfo.Show(itemList[idx].lesson, courseData.id);
        Node.Require<Text>("_idxLabel").Value = $"{idx + 1}/{itemList.Count}";
    }

    /// <summary>Starts a lesson; the learner will come back to it.</summary>
    public virtual void Launch(CourseListRow row)
    {
        courseState.latestLessonIndex = row.lesson.order;
        scrollController.MoveByLessonOrder(itemList.IndexOf(row));
        app.playgroundManager.LoadLesson();
    }

    public void LaunchFocused() => Launch(itemList[scrollController.Focused]);

    protected abstract void OnClickReturnBtn();

    /// <summary>Puts the lessons into another order before they are seen.</summary>
    protected virtual void Arrange()
    {
    }

    protected void Show(IEnumerable<VeskLesson> lessons)
    {
        foreach (var (row, lesson) in itemList.Zip(lessons.ToList()))
            row.Init(this, lesson, courseState.GetLessonState(lesson.order));
    }
}
