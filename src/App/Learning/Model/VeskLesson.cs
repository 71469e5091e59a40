using System.Globalization;

namespace Vesk.App.Learning;

/// <summary>What all lessons of a course have in common.</summary>
[Scriptable]
public abstract class VeskLesson(LessonType lessonType)
{
    public string id = "";
    public string chineseName = "";
    public LessonType lessonType = lessonType;
    public string description = "";
    public int order;

    /// <summary>The files of a song are known, and need not be asked for again.</summary>
    public bool isDetail;

    public string gameType = "";
    public string videoUrl = "";

    /// <summary>The address of a song's cover.</summary>
    public string image = "";

    /// <summary>The id of a song's teaching video.</summary>
    public string video = "";

    /// <summary>The tips shown while a song or a trainer loads.</summary>
    public string loadingDescription = "";

    public List<Json_LessonGuidesVideo> guidesVideo = [];
    public DateTime updated;

    public virtual void SetData(Json_lessonsWithUnlock entry)
    {
        id = entry._id;
        chineseName = entry.chineseName;
        order = ServerText.Int(entry.order);
        videoUrl = entry.videoUrl;
        image = entry.image;
        guidesVideo = entry.guides;
        if (lessonType == LessonType.Game)
            gameType = entry.gameType;
        if (entry.description != "")
            description = entry.description.Split('|')[0];
        if (DateTime.TryParse(entry.updated, CultureInfo.InvariantCulture, out var time))
            updated = time;
    }
}
