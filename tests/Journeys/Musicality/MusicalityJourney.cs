namespace Vesk.Journeys;

/// <summary>The musicality course from its map to the score on the server.</summary>
public abstract class MusicalityJourney : Journey
{
    protected MusicalityJourney() => Do("sign-in musicality", "allow");

    protected int Score
    {
        get
        {
            App.Run(1.5);
            return int.Parse(App.TextOf("Result/Card/Score"));
        }
    }

    protected string OpenLesson => App.WaitForExercise().Node.Require<Text>("Stage/Title").Value;

    protected int StarsOnBoard(int lesson) =>
        App.Wait($"Stop{lesson}/Stars").Children.Count(star => star.Require<Image>().Sprite!.Name == "star-on");

    /// <summary>Fails a game, passes it at the second go, and is led on to the next lesson.</summary>
    protected void FailThenPass(int course, int lesson, double accuracy, int lowest, int highest, string next)
    {
        Do($"exercise {course} {lesson}", $"solve {accuracy}");
        Assert.InRange(Score, lowest, highest);
        Do("tap Failed/Next", "wait LessonManagerPanel", "run 1", "wait LessonManagerPanel");
        Assert.Equal(0, StarsOnBoard(lesson));

        Do($"tap Stop{lesson}", "solve");
        Assert.InRange(Score, 95, 100);
        Do("tap Passed/Next", "gone Result");
        Assert.False(CanvasManager.instance.CheckTopPanel(VeskPanel.LessonManagerPanel));
        Assert.Equal(next, OpenLesson);
        Do("tap Stage/BackButton", "wait LessonManagerPanel");
        Assert.Equal(3, StarsOnBoard(lesson));
    }
}
