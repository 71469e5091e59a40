namespace Vesk.App.Api;

// What the server says about sharing, referral and campaigns. Field names are the JSON keys.

public sealed class Json_createOneShareActivity;

public sealed class Json_freeReferralInfo
{
    public int referralCount;
}

public sealed class Json_AddTransactionByCampaign
{
    public Json_UserAssetsInfo userAssetsInfo = new();
}

public sealed class Json_CreateOneUploadVideo;

public sealed class Json_UploadVideoComplete;

public sealed class Json_GetVideoList;
