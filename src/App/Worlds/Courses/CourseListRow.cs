/*
 * Binds one lesson and its saved state to a row of a course page. Init stores both before it
 * draws, because UpdateView and the star count read them; subclasses extend UpdateView with their
 * own labels. The row keeps no score itself but derives its stars from the state each time.
 */
using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.App.Worlds;

/// <summary>One lesson on a course's page; a tap starts it.</summary>
public abstract class CourseListRow : VeskElement
{
    const float StarPause = 0.5f;

    public Text lessonNameText = null!;
    public StarController starController = null!;

    public VeskLesson lesson { get; private set; } = null!;

    public LessonState? state { get; private set; }

    protected PracticeState? practiceState => state as PracticeState;

    int Stars => ScoreRules.ScoreToStarLevel(practiceState?.highestScore ?? 0);

    public void Init(CourseListPanel panel, VeskLesson lesson, LessonState? state)
    {
        this.lesson = lesson;
        this.state = state;
        Node.Require<Button>().OnClick.SafeAddListener(() => panel.Launch(this));
        UpdateView();
    }

    public virtual void UpdateView()
    {
        lessonNameText.Value = lesson.chineseName;
        starController.Node.Active = practiceState != null;
        if (practiceState != null)
            starController.SetViewImmediate(Stars);
    }

    /// <summary>Lights the stars that the last run has won, once.</summary>
    public void PlayStarAnim()
    {
        // A state that is no PracticeState, or whose flag is already down, ends here; lowering the
        // flag first makes a second call do nothing.
        if (practiceState is not { isPlayStarAnim: true } song)
            return;
        song.isPlayStarAnim = false;
        starController.SetViewWithAnim(StarPause, StarPause, Stars);
    }

    /// <summary>
    /// Takes whole seconds and passes minutes and remainder: 125 gives 2 and 5.
    /// </summary>
    protected static string LengthOf(VeskVideo video) =>
        StrRes.Format("100201", video.videoLength / 60, video.videoLength % 60);
}
