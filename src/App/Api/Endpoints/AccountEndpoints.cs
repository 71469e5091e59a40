namespace Vesk.App.Api;

/// <summary>Sends a problem report from the settings.</summary>
public sealed class Http_UploadProblem : HttpOperate<Json_UploadProblem>
{
    public string userId = "";
    public string issues = "";
    public string description = "";
    public string contact = "";
    public int test;

    public Http_UploadProblem() => server = Server.LogServer;

    public override string URL => "feedback/createOne";
    public override bool isPost => true;
}

/// <summary>The user profile.</summary>
public sealed class Http_profile : HttpOperate<Json_UserProfile>
{
    public string token = "";
    public bool requestLodId;
    public bool _needToWaitReturnData = true;

    public override string URL => "user/profile";
    public override bool needToWaitReturnData => _needToWaitReturnData;

    /// <summary>Asks for the balances without a sign of it. While the server is away, those on show stay.</summary>
    public static void Refresh(Action<Json_UserProfile> onProfile)
    {
        var request = new Http_profile { token = UserManager.StoredToken, _needToWaitReturnData = false };
        request.SetOnNetError(() => { });
        request.Send(onProfile);
    }
}

/// <summary>Records one navigation key.</summary>
public sealed class Http_setUserNavigationProgressArray : HttpOperate<Json_setUserNavigationProgressArray>
{
    public string userId = "";
    public string navigationProgress = "";

    public override string URL => "user/setUserNavigationProgressArray";
    public override bool isPost => true;
    public override bool mustArrive => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>The teaching assistant's chat id.</summary>
public sealed class Http_TeachingAssistant : HttpOperate<Json_TeachingAssistant>
{
    public string userId = "";

    public override string URL => "user/teachingAssistant";
}

/// <summary>Changes the nickname.</summary>
public sealed class Http_updateNicknameById : HttpOperate<Json_updateNicknameById>
{
    public string userId = "";
    public string nickname = "";

    public override string URL => "user/updateNicknameById";
    public override bool isPost => true;
}

/// <summary>Uploads the avatar image.</summary>
public sealed class Http_UploadImage : HttpOperate<Json_UploadImage>
{
    public string userId = "";

    public override string URL => "user/uploadAvatarById";
    public override bool isPost => true;
}

/// <summary>The practice statistics of the last days.</summary>
public sealed class Http_myPerformance : HttpOperate<Json_myPerformance>
{
    public string userId = "";
    public string days = "";

    public override string URL => "user/myPerformance";
    public override bool needToWaitReturnData => false;
}
