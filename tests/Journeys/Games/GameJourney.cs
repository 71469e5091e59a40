using Vesk.App.Learning;
using Vesk.App.Practice;

namespace Vesk.Journeys;

/// <summary>A journey through a game lesson, from its card on the course board and back to the board.</summary>
public abstract class GameJourney : Journey
{
    int course;
    int lesson;

    protected GameState State => (GameState)App.Playground.GetLessonState(MapName.StudyMap, course, lesson)!;

    protected bool NextLessonIsOpen => App.Playground.GetLessonState(MapName.StudyMap, course, lesson + 1)!.isEnabled;

    protected void Launch(Instrument instrument, int courseIndex, int lessonIndex, string panel)
    {
        course = courseIndex;
        lesson = lessonIndex;
        App.SignIn(instrument);
        Do($"""
            advance {course} {lesson}
            allow
            course {course}
            wait StudyCoursePanel
            run 1
            """);
        Assert.False(NextLessonIsOpen);
        App.Tap($"lesson{lesson}/EntryItem");
        App.Wait(panel);
        App.WaitUntil(() => !CanvasManager.instance.HasMask(), "the loading to end");
    }

    /// <summary>Waits for the result and its buttons, and checks the run's score.</summary>
    protected void SeeResult(int score)
    {
        App.Wait("ScorePanel");
        App.Run(6);
        Assert.Equal(score, ScoreRules.Hundredths(State.score));
        App.See($"{score}");
        LeaveShareCard();
    }

    /// <summary>Goes on to the board, then starts the app again to see what the server has kept.</summary>
    protected void LeaveWithBest(int score)
    {
        Do("""
            tap _RightButton
            wait StudyCoursePanel
            """);
        Assert.True(NextLessonIsOpen);
        var biscuits = App.WaitSignedIn().BiscuitsCoin;
        Do($"""
            stop
            start
            course {course}
            wait StudyCoursePanel
            """);
        Assert.Equal(score, ScoreRules.Hundredths(State.highestScore));
        Assert.Equal(biscuits, App.WaitSignedIn().BiscuitsCoin);
        Assert.True(NextLessonIsOpen);
    }
}
