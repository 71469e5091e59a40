namespace Vesk.App.Learning;

/// <summary>The progress in a video lesson, which is open or not and has no score.</summary>
[Scriptable]
public sealed class VideoState : LessonState
{
    public override void Finish()
    {
    }
}
