namespace Vesk.App.Learning;

/// <summary>A song exercise for guitar or ukulele.</summary>
[Scriptable]
public sealed class VeskPractice : VeskSong
{
    public string mp3Id = "";
    public string mp3Hash = "";
    public string tablatureId = "";
    public string tablatureHash = "";

    /// <summary>Null for a song without words.</summary>
    public string? lyricId;

    public string lyricHash = "";

    public void SetData(Json_PracticeLessonDetails detail)
    {
        (id, name, chineseName, loadingDescription) = (detail._id, detail.name, detail.chineseName, detail.loadingDesc);
        (playTimes, isFavorited, guidesVideo, isDetail) = (detail.playTimes, detail.isFavorited, detail.guides, true);
        (mp3Id, mp3Hash) = (detail.mp3._id, ServerText.HashForm(detail.mp3.hash));
        (tablatureId, tablatureHash) = (detail.tablature._id, ServerText.HashForm(detail.tablature.hash));
        video = detail.video._id;
        lyricId = detail.lyric._id == "" ? null : detail.lyric._id;
        if (lyricId != null)
            lyricHash = ServerText.HashForm(detail.lyric.hash);
    }

    public void SetDataPracticeLessonDetails(Json_PracticeLessonDetails detail) => SetData(detail);
}
