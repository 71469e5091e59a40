namespace Vesk.App.Learning;

/// <summary>The progress in a video lesson, which is watched or not and has no score.</summary>
[Scriptable]
public sealed class VideoState : LessonState
{
    bool isWatched;

    public override bool IsPassed => isWatched;

    public override void SetState(Json_lessonsWithUnlock entry)
    {
        base.SetState(entry);
        isWatched = ServerText.Float(entry.highestScore) > 0;
    }

    public override void Finish() => isWatched = true;
}
