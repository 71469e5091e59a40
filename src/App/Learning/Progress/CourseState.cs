namespace Vesk.App.Learning;

/// <summary>The learner's progress in one course.</summary>
[Scriptable]
public sealed class CourseState
{
    public bool isEnabled;

    /// <summary>The learner has come here by passing what lies before. A bought station is open without that.</summary>
    public bool isReached;

    public Dictionary<int, LessonState> lessonStates = [];

    int? currentLesson;

    /// <summary>The order of the course's current lesson.</summary>
    public int latestLessonIndex
    {
        get => currentLesson ?? 0;
        set => currentLesson = value;
    }

    public void Reach() => isEnabled = isReached = true;

    public void SetState(Json_coursesWithUnlock summary)
    {
        isEnabled = ParseHelper.ToBool(summary.isEnabled);
        isReached = ParseHelper.ToBool(summary.isReached);
    }

    public void SetState(Json_listOneWithUnlock detail)
    {
        lessonStates.Clear();
        foreach (var (type, entry) in ServerText.KnownLessons(detail))
        {
            LessonState state = type switch
            {
                LessonType.Video => new VideoState(),
                LessonType.Game => new GameState(),
                _ => new PracticeState(),
            };
            state.SetState(entry);
            lessonStates[ServerText.Int(entry.order)] = state;
        }
    }

    /// <summary>Where no lesson has been chosen since the app was started, the current one is the next to be passed.</summary>
    public void ChooseNextLesson() =>
        currentLesson ??=
            lessonStates.Where(lesson => !lesson.Value.IsPassed).Select(lesson => lesson.Key).DefaultIfEmpty().Min();

    public LessonState? GetLessonState(int order) => lessonStates.GetValueOrDefault(order);

    /// <summary>Opens the lesson after the current one; false when there is none or it was open already.</summary>
    public bool EnableNextLesson()
    {
        if (GetLessonState(latestLessonIndex + 1) is not { isEnabled: false } next)
            return false;
        next.isEnabled = true;
        return true;
    }
}
