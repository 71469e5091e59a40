namespace Vesk.App.Learning;

/// <summary>How the courses of a map are to be painted.</summary>
public enum UpdateState { AccordingToData = 0, AllEnable = 1, AllLock = 2, Custom = 3 }

/// <summary>Says which courses of a map have changed.</summary>
public sealed class UpdateCourseEventArgs : EventArgs
{
    public Dictionary<int, VeskCourse> customUpdateCourseList = [];
    public UpdateState updateState;
}

/// <summary>Says that a map has been loaded.</summary>
public sealed class OnLoadMapEventArgs : EventArgs
{
    public UpdateCourseEventArgs updateArgs = new();
}
