/*
 * Takes the files and texts of a piano song from its detail and marks the song as detailed. The
 * file objects are shared with the detail, not copied, and their hashes are rewritten in place to
 * the form used in cached file names.
 */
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
    /// <summary>
    /// Hides the inherited video, which holds only an id; SetData fills both, so code that sees a
    /// VeskLesson still finds the id.
    /// </summary>
    public new Json_PianoFileDetails video = new();
    public List<Json_PianoFileDetails> staffPngs = [];

    public void SetData(Json_PianoPracticeLessonDetails detail)
    {
        id = detail._id;
        name = detail.name;
        chineseName = detail.chineseName;
        loadingDescription = detail.loadingDesc;
        playTimes = detail.playTimes;
        isFavorited = detail.isFavorited;
        guidesVideo = detail.guides;
        isDetail = true;
        mp3 = detail.mp3;
        tablature = detail.tablature;
        jsonMIDI = detail.jsonMIDI;
        jsonShape = detail.jsonShape;
        video = detail.video;
        staffPngs = detail.staffPngs;
        base.video = video._id;
        lyric = detail.lyric._id == "" ? null : detail.lyric;
        // Uses detail.lyric because the field may just have become null. Converting twice does no
        // harm, as no dots are left to replace.
        ServerText.ToHashForm([mp3, tablature, jsonMIDI, jsonShape, detail.lyric, .. staffPngs]);
    }

    public void SetDataPracticeLessonDetails(Json_PianoPracticeLessonDetails detail) => SetData(detail);
}
