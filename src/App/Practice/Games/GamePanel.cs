/*
 * Holds what game lessons share: the running score, the question index, and the way a result is
 * stored and shown. The score runs to 100 here, while the lesson state and ScorePanel take it from
 * 0 to 1, so it is divided by FullScore on the way out.
 */
using Vesk.App.Learning;

namespace Vesk.App.Practice;

/// <summary>A game lesson: a run of questions that ends with a score, which the result panel shows.</summary>
public abstract class GamePanel : Panel
{
    protected const int FullScore = 100;

    /// <summary>From 0 to 100.</summary>
    public float score;
    public int index;
    public AudioClip? rightClip;
    public AudioClip? errorClip;

    protected PlaygroundManager Playground => app.playgroundManager;

    /// <summary>Null while no game is open.</summary>
    public static GamePanel? GetInstance() => Stage.Current.Live<GamePanel>();

    /// <summary>Draws the current question.</summary>
    public abstract void RefreshView();

    public virtual void Again()
    {
        score = 0;
        index = 0;
        RefreshView();
    }

    /// <summary>
    /// The score is stored before the lesson is finished. If the state is no GameState, the lesson
    /// is finished without one.
    /// </summary>
    public void SendGameScore()
    {
        (Playground.GetLessonState() as GameState)?.score = score / FullScore;
        Playground.FinishCurrentLesson();
    }

    public void OpenScorePanel()
    {
        var before = (Playground.GetLessonState() as GameState)?.highestScore ?? 0;
        // Fractions of a point are dropped before comparing, so 80.6 counts as 80 and does not
        // beat an earlier 80.
        var best = (int)score > ScoreRules.Hundredths(before) ? score / FullScore : before;
        ScorePanel.Open(score / FullScore, 0, 0, best, Playground.GetLessonData()?.lessonType ?? LessonType.Null_Invalid);
    }

    public void backBtn_Click() => app.canvasManager.SwitchToCoursePanel();

    protected override void OnCreate()
    {
        ScoreFunnel.Begin($"{Playground.GetCourseData()?.order}-{Playground.GetLessonData()?.order}");
        Node.Add<PlayedTime>().Count(Playground.GetLessonData()?.id, $"{ModelType.Practice}", () => !isFrozen);
    }
}
