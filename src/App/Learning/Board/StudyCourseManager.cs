/*
 * Holds the course, its state and its cards, and the one order number that says which card is in
 * view. Init loads the data, lets the panel fill itemList and then starts the scroll controller.
 * Later changes of view come through OnCurrentShowItemChanged, which refreshes the cards, the
 * points and the way on.
 */
namespace Vesk.App.Learning;

/// <summary>The cards of the course board, and which of them is in view.</summary>
public sealed class StudyCourseManager : VeskElement
{
    public StudyCoursePanel panel = null!;
    public StudyLessonScrollController scrollController = null!;

    public LessonCards cards { get; private set; } = null!;

    public List<StudyLessonItem> itemList { get; } = [];

    public int currentShowLessonOrder { get; private set; }

    public VeskCourse courseData { get; private set; } = new();

    public CourseState courseState { get; private set; } = new();

    public StudyLessonItem? CurrentShowLessonItem => Card(currentShowLessonOrder);

    public static StudyCourseManager? GetInstance() => Stage.Current.Live<StudyCourseManager>();

    public void Init()
    {
        itemList.Clear();
        cards = new LessonCards();
        courseData = app.playgroundManager.GetCourseData() ?? new();
        courseState = app.playgroundManager.GetCourseState() ?? new();
        // Comes before panel.Init, which may still replace latestLessonIndex with the stored
        // lesson to return to.
        courseState.ChooseNextLesson();
        panel.Init();
        scrollController.Init(this);
        // With lesson 3 as the latest, lesson 2 gets -1 and comes from the left, lesson 4 gets 1.
        itemList.ForEach(card => card.Arrive(Math.Sign(card.lessonData.order - courseState.latestLessonIndex)));
    }

    public void UpdateAllLessonItemsView()
    {
        itemList.ForEach(card => card.UpdateView());
        panel.ShowWayOn();
    }

    public void OnCurrentShowItemChanged(int order)
    {
        if (Card(order) is not { } card)
            return;
        // Compared before the new order is stored, or the strip would never slide in here.
        if (order != currentShowLessonOrder)
            card.PlayLessonVideosAnimation();
        // Stored before the cards are told, because they compare their own order with it.
        currentShowLessonOrder = courseState.latestLessonIndex = order;
        itemList.ForEach(each => each.OnViewChanged());
        card.lessonPoint.SetToggleState(true);
        panel.UpdateLessonPointText();
        panel.ShowWayOn();
    }

    StudyLessonItem? Card(int order)
    {
        if (order >= itemList.Count)
            Logger.Error("下标越界");
        return itemList.ElementAtOrDefault(order);
    }
}
