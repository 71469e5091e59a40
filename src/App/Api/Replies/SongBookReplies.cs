namespace Vesk.App.Api;

// What the server says about the song book, its tags and the favourites. Field names are the JSON keys.

public abstract class Json_AnySong
{
    public string _id = "";
    public string chineseName = "";
    public string artist = "";
    public int playTimes;
    public float highestScore;
    public string degree = "";
    public string category = "";
    public string promotionImage = "";
    public string promotionVideo = "";
    public string promotionVideoId = "";
}

public abstract class Json_Song : Json_AnySong
{
    public string level = "";
    public string loadingDesc = "";
}

public sealed class Json_PracticeSearch
{
    public List<Json_SongInfo> practices = [];
}

public sealed class Json_SongInfo : Json_Song
{
    public string initial = "";
    public string sum = "";
    public bool isPaid;
    public string hint = "";
    public string squareImage = "";
}

public sealed class Json_GetFirstThreeColumns
{
    public List<Json_SingleTutorial> singleTutorials = [];
    public List<Json_TodayPlay> todaysPlaylist = [];
    public List<Json_HotTagItem> hotTags = [];
    public List<Json_VeskShowPractices> veskShowPractices = [];
}

public sealed class Json_SingleTutorial : Json_Song
{
    public List<Json_TagInfo> tags = [];
    public string image = "";
}

public sealed class Json_TodayPlay
{
    public string playItemType = "";
    public string playItemId = "";
    public Json_TodayPlayPractice practice = new();
    public Json_TodayPlayTag tag = new();
}

public sealed class Json_TodayPlayPractice : Json_Song
{
    public bool isPaid;
    public List<Json_TagInfo> tags = [];
    public string image = "";
    public string circleImage = "";
}

public sealed class Json_TodayPlayTag
{
    public string _id = "";
    public string displayName = "";
    public string catogory = "";
    public string desc = "";
    public string image = "";
    public string circleImage = "";
}

public sealed class Json_HotTagItem
{
    public string _id = "";
    public string category = "";
    public string displayName = "";
    public int practiceCount;
    public Json_HotSong practice = new();
}

public sealed class Json_HotSong : Json_Song
{
    public string sum = "";
    public string hint = "";
    public string squareImage = "";
}

public sealed class Json_VeskShowPractices : Json_AnySong
{
    public List<Json_TagInfo> tags = [];
    public int level;
    public string instrumentName = "";
    public string hint = "";
    public string image = "";
    public string veskShowRectangleImage = "";
    public string veskShowDescription = "";
    public string veskShowArtistImage = "";
    public string veskShowVideo = "";
    public string veskShowVideoId = "";
}

public sealed class Json_TagInfo
{
    public string displayName = "";
    public string category = "";
}

public sealed class Json_GetTodayPlayList
{
    public List<Json_TodayPlay> todaysPlaylist = [];
}

public sealed class Json_GetTagsForUser
{
    public List<Json_TagForUser> tags = [];
}

public sealed class Json_TagForUser
{
    public string _id = "";
    public string displayName = "";
    public string degree = "";
    public int levelWeight;
    public string category = "";
    public List<Json_TagForUserPractice> practices = [];
}

public sealed class Json_TagForUserPractice : Json_Song
{
    public bool isPaid;
    public List<Json_TagInfo> tags = [];
    public string hint = "";
    public string squareImage = "";
}

public sealed class Json_GetFavorites
{
    public List<Json_NormalPractice> normalPractices = [];
    public List<Json_NormalPractice> singleTutorials = [];
}

public sealed class Json_NormalPractice : Json_Song
{
    public bool isPaid;
    public List<Json_TagInfo> tags = [];
    public string squareImage = "";
}

public sealed class Json_GetHotTags
{
    public List<Json_HotTagItem> hotTags = [];
}

public sealed class Json_GetSingleTutorials
{
    public List<Json_SingleTutorial> singleTutorials = [];
}

public sealed class Json_SingleTuTorial : Json_Song;
