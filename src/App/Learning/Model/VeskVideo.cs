namespace Vesk.App.Learning;

/// <summary>A lesson that is watched.</summary>
[Scriptable]
public sealed class VeskVideo() : VeskLesson(LessonType.Video)
{
    public int videoLength;
    public int likes;
    public bool liked;
    public int playTimes;

    public override void SetData(Json_lessonsWithUnlock entry)
    {
        base.SetData(entry);
        (videoLength, likes, liked, playTimes) = (ServerText.Int(entry.videoLength), entry.likes, entry.liked, entry.playTimes);
    }
}
