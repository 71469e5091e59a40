namespace Vesk.App.Learning;

/// <summary>
/// A keyboard game that asks for one rhythm after another. The chord trainer's lessons are kept in this form too.
/// </summary>
[Scriptable]
public sealed class VeskRhythmTrainer() : VeskLesson(LessonType.Game)
{
    public string _id = "";
    public string name = "";

    /// <summary>The kind that the game's detail names; the one of the lesson comes from the course.</summary>
    public new string gameType = "";

    public List<Json_RhythmTrainerItemData> payload = [];

    public void SetData(Json_RhythmTrainerLessonDetails detail)
    {
        _id = detail._id;
        name = detail.name;
        chineseName = detail.chineseName;
        gameType = detail.gameType;
        loadingDescription = detail.loadingDesc;
        payload = detail.payload;
        foreach (var item in payload)
        {
            ServerText.ToHashForm(item.staffPngs);
            if (item.jsonMIDI._id != "" && item.jsonShape._id != "")
                ServerText.ToHashForm(item.tablature, item.jsonMIDI, item.jsonShape);
            if (item.mp3._id != "")
                ServerText.ToHashForm(item.mp3);
            if (item.video._id != "" && item.image._id != "")
                ServerText.ToHashForm(item.image);
        }
    }
}
