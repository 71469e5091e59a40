namespace Vesk.App.Learning;

/// <summary>A song exercise for the keyboard.</summary>
[Scriptable]
public sealed class VeskKeyboardPractice : VeskSong
{
    public Json_PianoFileDetails mp3 = new();
    public Json_PianoFileDetails tablature = new();

    /// <summary>Null for a song without words.</summary>
    public Json_PianoFileDetails? lyric;

    public Json_PianoFileDetails jsonMIDI = new();
    public Json_PianoFileDetails jsonShape = new();
    public new Json_PianoFileDetails video = new();
    public List<Json_PianoFileDetails> staffPngs = [];

    public void SetData(Json_PianoPracticeLessonDetails detail)
    {
        (id, name, chineseName, loadingDescription) = (detail._id, detail.name, detail.chineseName, detail.loadingDesc);
        (playTimes, isFavorited, guidesVideo, isDetail) = (detail.playTimes, detail.isFavorited, detail.guides, true);
        (mp3, tablature, jsonMIDI, jsonShape) = (detail.mp3, detail.tablature, detail.jsonMIDI, detail.jsonShape);
        (video, staffPngs) = (detail.video, detail.staffPngs);
        base.video = video._id;
        lyric = detail.lyric._id == "" ? null : detail.lyric;
        ServerText.ToHashForm([mp3, tablature, jsonMIDI, jsonShape, detail.lyric, .. staffPngs]);
    }

    public void SetDataPracticeLessonDetails(Json_PianoPracticeLessonDetails detail) => SetData(detail);
}
