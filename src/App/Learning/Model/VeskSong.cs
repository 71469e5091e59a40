namespace Vesk.App.Learning;

/// <summary>A song exercise, whatever the instrument.</summary>
[Scriptable]
public abstract class VeskSong() : VeskLesson(LessonType.Practice)
{
    public string name = "";
    public int level;
    public int playTimes;
    public string degree = "";
    public bool isFavorited;

    public override void SetData(Json_lessonsWithUnlock entry)
    {
        base.SetData(entry);
        level = entry.level;
        playTimes = entry.playTimes;
        degree = entry.degree;
    }
}
