namespace Vesk.App.Worlds;

/// <summary>What a song row knows of its song.</summary>
[Scriptable]
public sealed class SongInfo
{
    /// <summary>The id of the song's lesson; empty on a row without a song.</summary>
    public string _id = "";

    public string chineseName = "";
    public string artist = "";
    public int playTimes;

    /// <summary>The learner's best score, from 0 to 1.</summary>
    public float highestScore;

    public string loadingDesc = "";
    public string degree = "";
    public string promotionImage = "";
    public string promotionVideo = "";
    public string promotionVideoId = "";
    public string category = "";
    public string level = "";

    public void SetData(Json_AnySong data)
    {
        _id = data._id;
        chineseName = data.chineseName;
        artist = data.artist;
        playTimes = data.playTimes;
        highestScore = data.highestScore;
        degree = data.degree;
        category = data.category;
        promotionImage = data.promotionImage;
        promotionVideo = data.promotionVideo;
        promotionVideoId = data.promotionVideoId;
        if (data is Json_Song song)
            level = song.level;
    }
}
