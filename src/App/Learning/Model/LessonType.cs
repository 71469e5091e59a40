namespace Vesk.App.Learning;

/// <summary>The kinds of lesson. The numbers are compared and stored.</summary>
[Scriptable]
public enum LessonType
{
    Video = 0,
    Practice = 1,
    Game = 2,
    Null_Invalid = 3,
}
