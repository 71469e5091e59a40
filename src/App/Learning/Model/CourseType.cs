namespace Vesk.App.Learning;

/// <summary>The kinds of course. The numbers are compared and stored.</summary>
[Scriptable]
public enum CourseType
{
    Performance = 0,
    Theory = 1,
    PracticeIsland = 2,
    PlayIsland = 3,
    Seminar = 4,
    Null_Invalid = 5,
}
