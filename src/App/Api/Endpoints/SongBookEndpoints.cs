namespace Vesk.App.Api;

/// <summary>The user's favourite songs.</summary>
public sealed class Http_PracticeGetFavorites : HttpOperate<Json_GetFavorites>
{
    public string userId = "";

    public override string URL => "practice/getFavorites";
}

/// <summary>Searches songs by keyword.</summary>
public sealed class Http_PracticeSearch : HttpOperate<Json_PracticeSearch>
{
    public string userId = "";
    public string keyword = "";

    public override string URL => "practice/search";
    public override bool needToWaitReturnData => false;
}

/// <summary>Adds a song to or removes it from the favourites.</summary>
public sealed class PracticeToggleFavorite : HttpOperate<NullData>
{
    public string userId = "";
    public string practiceId = "";

    /// <summary>What the song is to be; without it, the other than before.</summary>
    public bool? isFavorited;

    public override string URL => "practice/toggleFavorite";
    public override bool isPost => true;
    public override bool mustArrive => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>Replaces a tag of the song menu.</summary>
public sealed class Http_TagChangeTag : HttpOperate<Json_TagForUser>
{
    public string userId = "";
    public string tagCategory = "";
    public string originalTagId = "";
    public string appointedTagId = "";

    public override string URL => "tag/changeTag";
}

/// <summary>The song book's first columns.</summary>
public sealed class Http_GetFirstThreeColumns : HttpOperate<Json_GetFirstThreeColumns>
{
    public string userId = "";
    public string date = "";

    public override string URL => "tag/getFirstThreeColumns";
}

/// <summary>The tags for the user's level.</summary>
public sealed class Http_TagGetTagsForUser : HttpOperate<Json_GetTagsForUser>
{
    public string userId = "";
    public int level;

    public override string URL => "tag/getTagsForUser";
}

/// <summary>Today's playlist.</summary>
public sealed class Http_TagGetTodaysPlayList : HttpOperate<Json_GetTodayPlayList>
{
    public string userId = "";
    public string date = "";

    public override string URL => "tag/getTodaysPlaylist";
}

/// <summary>The column of hot tags.</summary>
public sealed class Http_TagGetHotTags : HttpOperate<Json_GetHotTags>
{
    public string userId = "";
    public string date = "";

    public override string URL => "tag/getHotTags";
}

/// <summary>The column of single tutorials.</summary>
public sealed class Http_TagGetSingleTutorials : HttpOperate<Json_GetSingleTutorials>
{
    public string userId = "";
    public string date = "";

    public override string URL => "tag/getSingleTutorials";
}
