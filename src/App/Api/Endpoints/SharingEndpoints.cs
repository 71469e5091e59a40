namespace Vesk.App.Api;

/// <summary>The number of referred friends.</summary>
public sealed class Http_listFreeReferralInfoByUserId : HttpOperate<Json_freeReferralInfo>
{
    public string userId = "";

    public override string URL => "referral/listFreeReferralInfoByUserId";
}

/// <summary>Records a referral share.</summary>
public sealed class Http_createOneShareActivityHaveGift : HttpOperate<NullData>
{
    public string userId = "";
    public string targetDestination = "";

    public override string URL => "shareActivity/createOneShareActivity";
    public override bool isPost => true;
}

/// <summary>Records a share.</summary>
public sealed class Http_createOneShareActivity : HttpOperate<Json_createOneShareActivity>
{
    public string userId = "";
    public string lessonId = "";
    public string targetDestination = "";

    public override string URL => "shareActivity/createOneShareActivity";
    public override bool isPost => true;
    public override bool mustArrive => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>Records a study-plan share.</summary>
public sealed class Http_CreateOneShareActivityofStudyPlan : Http_WithUserId<NullData>
{
    public string userId = "";
    public string studyPlanName = "";
    public string day = "";

    public override string URL => "studyPlan/createOneShareActivity";
    public override bool isPost => true;
    public override bool mustArrive => true;
}

/// <summary>Credits a campaign reward.</summary>
public sealed class Http_AddTransactionByCampaign : HttpOperate<Json_AddTransactionByCampaign>
{
    public string userId = "";
    public string campaignName = "";

    public override string URL => "transaction/addTransactionByCampaign";
    public override bool isPost => true;
    public override bool mustArrive => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>Sets a campaign flag on the user.</summary>
public sealed class Http_AddOneFlagToUser : HttpOperate<Json_AddOneFlagToUser>
{
    public string userId = "";
    public string flagType = "";
    public string payload = "";

    public override string URL => "user/addFlagToUser";
    public override bool isPost => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>A QR code image for a share picture.</summary>
public sealed class Http_getQRCodes : HttpOperate<Json_qrCodeInfo>
{
    public string userId = "";
    public int imageSize;
    public string category = "";
    public string location = "";

    public override string URL => "user/getQRCode";
}

/// <summary>Stores a file under a name that the app has made.</summary>
public sealed class Http_UploadFile : HttpOperate<NullData>
{
    public string userId = "";
    public string key = "";

    public override string URL => "upload/createOne";
    public override bool isPost => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>Takes a file back that the user has sent, so that its link leads nowhere.</summary>
public sealed class Http_DeleteUpload : HttpOperate<NullData>
{
    public string userId = "";
    public string link = "";

    public override string URL => "upload/deleteOne";
    public override bool isPost => true;
    public override bool mustArrive => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>Registers a video that the user uploads.</summary>
public sealed class Http_CreateOneUploadVideo : HttpOperate<Json_CreateOneUploadVideo>
{
    public string userId = "";
    public string instrumentName = "";
    public string videoLink = "";
    public string practiceId = "";
    public string imageLink = "";

    public override string URL => "userUploadedVideo/create";
    public override bool isPost => true;
}

/// <summary>The uploaded videos.</summary>
public sealed class Http_GetVideoList : HttpOperate<Json_GetVideoList>
{
    public override string URL => "userUploadedVideo/list";
}

/// <summary>Marks the upload of a video as complete.</summary>
public sealed class Http_UploadVideoComplete : HttpOperate<Json_UploadVideoComplete>
{
    public string userId = "";
    public string userUploadedVideoId = "";

    public override string URL => "userUploadedVideo/uploadComplete";
    public override bool isPost => true;
}
