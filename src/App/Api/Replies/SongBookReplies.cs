namespace Vesk.App.Api;

// What the server says about the song book, its tags and the favourites. Field names are the JSON keys.

public sealed class Json_PracticeSearch
{
    public List<Json_SongInfo> practices = [];
}

public sealed class Json_SongInfo
{
    public string _id = "";
    public string initial = "";
    public string sum = "";
    public string chineseName = "";
    public string artist = "";
    public int playTimes;
    public float highestScore;
    public bool isPaid;
    public string loadingDesc = "";
    public string level = "";
    public string degree = "";
    public string hint = "";
    public string category = "";
    public string squareImage = "";
    public string promotionImage = "";
    public string promotionVideo = "";
    public string promotionVideoId = "";
}

public sealed class Json_GetFirstThreeColumns
{
    public List<Json_SingleTutorial> singleTutorials = [];
    public List<Json_TodayPlay> todaysPlaylist = [];
    public List<Json_HotTagItem> hotTags = [];
    public List<Json_VeskShowPractices> veskShowPractices = [];
}

public sealed class Json_SingleTutorial
{
    public string _id = "";
    public string chineseName = "";
    public string artist = "";
    public int playTimes;
    public float highestScore;
    public string loadingDesc = "";
    public string level = "";
    public string degree = "";
    public List<Json_TagInfo> tags = [];
    public string image = "";
    public string promotionImage = "";
    public string promotionVideo = "";
    public string promotionVideoId = "";
    public string category = "";
}

public sealed class Json_TodayPlay
{
    public string playItemType = "";
    public string playItemId = "";
    public Json_TodayPlayPractice practice = new();
    public Json_TodayPlayTag tag = new();
}

public sealed class Json_TodayPlayPractice
{
    public string _id = "";
    public string chineseName = "";
    public string artist = "";
    public int playTimes;
    public float highestScore;
    public bool isPaid;
    public string loadingDesc = "";
    public List<Json_TagInfo> tags = [];
    public string image = "";
    public string circleImage = "";
    public string degree = "";
    public string level = "";
    public string promotionImage = "";
    public string promotionVideo = "";
    public string promotionVideoId = "";
    public string category = "";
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

public sealed class Json_HotSong
{
    public string _id = "";
    public string sum = "";
    public string chineseName = "";
    public string artist = "";
    public int playTimes;
    public float highestScore;
    public string loadingDesc = "";
    public string level = "";
    public string degree = "";
    public string hint = "";
    public string category = "";
    public string squareImage = "";
    public string promotionImage = "";
    public string promotionVideo = "";
    public string promotionVideoId = "";
}

public sealed class Json_VeskShowPractices
{
    public string _id = "";
    public string chineseName = "";
    public string category = "";
    public string promotionImage = "";
    public string promotionVideo = "";
    public string promotionVideoId = "";
    public string artist = "";
    public List<Json_TagInfo> tags = [];
    public int playTimes;
    public float highestScore;
    public int level;
    public string degree = "";
    public string instrumentName = "";
    public string hint = "";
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

public sealed class Json_TagForUserPractice
{
    public string _id = "";
    public string chineseName = "";
    public string artist = "";
    public int playTimes;
    public float highestScore;
    public bool isPaid;
    public string loadingDesc = "";
    public string level = "";
    public string degree = "";
    public List<Json_TagInfo> tags = [];
    public string hint = "";
    public string squareImage = "";
    public string promotionImage = "";
    public string promotionVideo = "";
    public string promotionVideoId = "";
    public string category = "";
}

public sealed class Json_GetFavorites
{
    public List<Json_NormalPractice> normalPractices = [];
    public List<Json_NormalPractice> singleTutorials = [];
}

public sealed class Json_NormalPractice
{
    public string _id = "";
    public string chineseName = "";
    public string artist = "";
    public int playTimes;
    public float highestScore;
    public bool isPaid;
    public string loadingDesc = "";
    public List<Json_TagInfo> tags = [];
    public string level = "";
    public string degree = "";
    public string squareImage = "";
    public string category = "";
    public string promotionImage = "";
    public string promotionVideo = "";
    public string promotionVideoId = "";
}

public sealed class Json_GetHotTags
{
    public List<Json_HotTagItem> hotTags = [];
}

public sealed class Json_GetSingleTutorials
{
    public List<Json_SingleTutorial> singleTutorials = [];
}

public sealed class Json_SingleTuTorial
{
    public string _id = "";
    public string chineseName = "";
    public string artist = "";
    public int playTimes;
    public float highestScore;
    public string loadingDesc = "";
    public string level = "";
    public string degree = "";
}
