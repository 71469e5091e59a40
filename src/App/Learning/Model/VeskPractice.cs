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
        id = detail._id;
        name = detail.name;
        chineseName = detail.chineseName;
        loadingDescription = detail.loadingDesc;
        playTimes = detail.playTimes;
        isFavorited = detail.isFavorited;
        guidesVideo = detail.guides;
        isDetail = true;
        mp3Id = detail.mp3._id;
        mp3Hash = ServerText.HashForm(detail.mp3.hash);
        tablatureId = detail.tablature._id;
        tablatureHash = ServerText.HashForm(detail.tablature.hash);
        video = detail.video._id;
        lyricId = detail.lyric._id == "" ? null : detail.lyric._id;
        if (lyricId != null)
            lyricHash = ServerText.HashForm(detail.lyric.hash);
    }

    public void SetDataPracticeLessonDetails(Json_PracticeLessonDetails detail) => SetData(detail);
}
