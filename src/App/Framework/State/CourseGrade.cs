namespace Vesk.App.Framework;

/// <summary>The stage of a course. The numbers are stored and sent.</summary>
[Scriptable]
public enum CourseGrade
{
    Null = 0,
    Primary = 40,
    Intermediate = 50,
}
