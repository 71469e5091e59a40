namespace Vesk.App.Api;

/// <summary>The songs that learners wish for.</summary>
public sealed class Http_WishList : HttpOperate<Json_WishList>
{
    public string wish = "";

    public override string URL => "wish/list";
}

/// <summary>The wishes that are being made into lessons.</summary>
public sealed class Http_WishListProducing : HttpOperate<Json_WishList>
{
    public string wish = "";

    public override string URL => "wish/listProducing";
}

/// <summary>Votes for a wish with biscuits.</summary>
public sealed class Http_WishVote : HttpOperate<Json_WishVote>
{
    public string userId = "";
    public string wish = "";
    public int amount;

    public override string URL => "wish/vote";
    public override bool isPost => true;
    public override bool needToWaitReturnData => false;
}
