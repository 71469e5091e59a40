namespace Vesk.App.Api;

// What the server says about the songs that learners wish for. Field names are the JSON keys.

public sealed class Json_WishList
{
    public List<Json_WishItem> wishes = [];
}

public sealed class Json_WishVote
{
    public Json_WishItem wish = new();
    public int biscuit;
}

public sealed class Json_WishItem
{
    public string _id = "";
    public string displayName = "";
    public float biscuits;
    public string created = "";
    public string artist = "";
    public float rank;
}
