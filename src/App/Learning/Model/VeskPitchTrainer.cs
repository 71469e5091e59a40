namespace Vesk.App.Learning;

/// <summary>A keyboard game that asks for one key after another.</summary>
[Scriptable]
public sealed class VeskPitchTrainer() : VeskLesson(LessonType.Game)
{
    public string _id = "";
    public string name = "";

    /// <summary>The kind that the game's detail names; the one of the lesson comes from the course.</summary>
    public new string gameType = "";

    public List<Json_PitchTrainerItemData> payload = [];

    public void SetData(Json_PitchTrainerLessonDetails detail)
    {
        _id = detail._id;
        name = detail.name;
        chineseName = detail.chineseName;
        gameType = detail.gameType;
        loadingDescription = detail.loadingDesc;
        payload = detail.payload;
        foreach (var item in payload)
        {
            ServerText.ToHashForm([item.tablature, item.jsonMIDI, item.jsonShape, .. item.staffPngs]);
            if (item.tipImage._id != "")
                ServerText.ToHashForm(item.tipImage);
        }
    }
}
