using System.Collections;

namespace Vesk.App.Learning;

/// <summary>The board's carousel, which always comes to rest with one card in the middle.</summary>
public sealed class StudyLessonScrollController : VeskElement, IBeginDragHandler, IEndDragHandler
{
    const float SideCardScale = 0.92f;

    // Shares of the row, and of it in a second: nobody sees the rest of the way.
    const float Near = 0.0001f;
    const float Slowest = 0.001f;

    public ScrollView scrollRect = null!;
    public GridLayoutGroup gridLayout = null!;
    public Node gridLayoutRect = null!;
    public float smoothTime = 0.1f;

    /// <summary>A longer swipe turns the page.</summary>
    public float responseDis = 200;

    StudyCourseManager? manager;
    int lessonCount;
    int targetOrder;
    float currentVelocity;
    float adaptedWidth;
    float lastPlace;
    float? beginDragPos;
    bool isAutoMove;
    bool hasReported;
    bool owesStarCheck;

    /// <summary>False while stars or a new best score are being shown.</summary>
    public bool Touchable { get; set; }

    float unit => lessonCount > 1 ? 1f / (lessonCount - 1) : 1;

    float targetHorizontalNormalizedPosition => targetOrder * unit;

    public void Init(StudyCourseManager manager)
    {
        this.manager = manager;
        lessonCount = manager.itemList.Count;
        Touchable = true;
        MoveByLessonOrder(manager.courseState.latestLessonIndex);
        Adapt();
    }

    public void MoveByLessonOrder(int lessonOrder)
    {
        Logger.Log("--------------------------------移动至目标lesson");
        targetOrder = Math.Clamp(lessonOrder, 0, Math.Max(lessonCount - 1, 0));
        isAutoMove = true;
        OnCurrentShowItemChanged();
    }

    public void RollRight()
    {
        MoveByLessonOrder(targetOrder + 1);
        Touchable = true;
    }

    public void RollLeft() => MoveByLessonOrder(targetOrder - 1);

    /// <summary>After a card has shown its rewards: on to the lesson that its last run opened, or back to the learner.</summary>
    public void HandBack(LessonState state)
    {
        // Cards ask while the board is being built; what they earned is still to be shown then.
        if (!hasReported)
            return;
        if (state.isGoToNextLesson && manager?.CurrentShowLessonItem?.lessonState == state)
            RollRight();
        state.isGoToNextLesson = false;
        Touchable = true;
    }

    public void OnCurrentShowItemChanged() => RestartRoutine(Report());

    public void CheckStarAnim()
    {
        // A quick reply comes before the carousel has said which card is in view.
        owesStarCheck = !hasReported;
        if (hasReported && manager?.CurrentShowLessonItem is { lessonState.isPlayStarAnim: true } card)
            card.PlayStarAnim();
    }

    public void OnBeginDrag(PointerEvent e)
    {
        if (!Touchable)
            return;
        isAutoMove = false;
        beginDragPos = e.WorldPosition.X - e.WorldDelta.X;
        manager?.panel.SetGearRotateState(true);
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (e.WorldPosition.X - beginDragPos is not { } way)
            return;
        beginDragPos = null;
        MoveByLessonOrder(targetOrder - (Touchable && Math.Abs(way) > responseDis ? Math.Sign(way) : 0));
    }

    protected override void OnCreate()
    {
        var wheel = Node.GetOrAdd<WheelSteps>();
        wheel.Sideways = true;
        wheel.OnStep.Add(step =>
        {
            if (Touchable)
                MoveByLessonOrder(targetOrder + step);
        });
    }

    protected override void Update()
    {
        if (manager == null)
            return;
        scrollRect.Horizontal = Touchable;
        if (scrollRect.Node.Width != adaptedWidth)
            Adapt();
        if (isAutoMove)
            Approach(targetHorizontalNormalizedPosition);
        manager.panel.roller.Push(gridLayoutRect.X - lastPlace);
        lastPlace = gridLayoutRect.X;
        ShrinkSideCards();
    }

    void Approach(float target)
    {
        var place = scrollRect.HorizontalPosition;
        if (Math.Abs(place - target) > Near || Math.Abs(currentVelocity) > Slowest)
        {
            scrollRect.HorizontalPosition = Smooth.Damp(place, target, ref currentVelocity, smoothTime, Clock.DeltaTime);
        }
        else if (currentVelocity != 0)
        {
            scrollRect.HorizontalPosition = target;
            currentVelocity = 0;
        }
        else
        {
            manager!.panel.SetGearRotateState(false);
        }
    }

    // Pads the row, so that the first and the last card can stand in the middle too.
    void Adapt()
    {
        adaptedWidth = scrollRect.Node.Width;
        var padding = MathF.Truncate((adaptedWidth - gridLayout.CellSize.X) / 2);
        gridLayout.Padding = new Insets(padding, 0, padding, 0);
        Layout.Rebuild(gridLayoutRect);
        scrollRect.HorizontalPosition = targetHorizontalNormalizedPosition;
        ShrinkSideCards();
    }

    void ShrinkSideCards()
    {
        foreach (var card in manager!.itemList)
        {
            var away = Math.Abs(Node.ToLocal(card.Node.Position).X) / gridLayout.CellSize.X;
            card.Node.SetScale(float.Lerp(SideCardScale, 1, Ease.OutBack.At(1 - Math.Min(away, 1))));
        }
    }

    IEnumerator Report()
    {
        yield return Wait.Seconds(smoothTime);
        manager?.OnCurrentShowItemChanged(targetOrder);
        hasReported = true;
        if (owesStarCheck)
            CheckStarAnim();
    }
}
