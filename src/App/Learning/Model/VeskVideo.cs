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
        videoLength = ServerText.Int(entry.videoLength);
        likes = entry.likes;
        liked = entry.liked;
        playTimes = entry.playTimes;
    }
}
