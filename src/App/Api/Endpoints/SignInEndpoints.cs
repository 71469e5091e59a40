namespace Vesk.App.Api;

/// <summary>Completes the phone login with the SMS code.</summary>
public sealed class Http_checkSMSCode : HttpOperate<Json_checkSMSCode>
{
    public string areaCode = "";
    public string phone = "";
    public string smsCode = "";

    public override string URL => "user/checkSMSCode";
    public override bool isPost => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>Starts the phone login for a number.</summary>
public sealed class Http_CreatePhoneUser : HttpOperate<Json_CreatePhoneUser>
{
    public string areaCode = "";
    public string phone = "";

    public override string URL => "user/createPhoneUser";
    public override bool isPost => true;
    public override bool needToWaitReturnData => false;
}

/// <summary>Login with a WeChat account on Android.</summary>
public sealed class Http_AndriodWechat : HttpOperate<QuorvaneToken>
{
    public string wechatUnionId = "";
    public string nickname = "";
    public string avatar = "";
    public string province = "";
    public string sex = "";

    public override string URL => "user/login/androidWechat";
}

/// <summary>Login with a Huawei account.</summary>
public sealed class Http_HuaWei : HttpOperate<QuorvaneToken>
{
    public string openid = "";
    public string nickname = "";
    public string avatar = "";
    public string sex = "";

    public override string URL => "/user/login/huawei";
}

/// <summary>Login with an OPPO account.</summary>
public sealed class Http_Oppo : HttpOperate<QuorvaneToken>
{
    public string openid = "";
    public string nickname = "";
    public string avatar = "";
    public string sex = "";
    public string token = "";
    public string email = "";
    public string mobile = "";
    public string channel = "";
    public string adId = "";

    public override string URL => "user/login/oppo";
}

/// <summary>Login with a QQ account.</summary>
public sealed class Http_QQ : HttpOperate<QuorvaneToken>
{
    public string openid = "";
    public string nickname = "";
    public string avatar = "";
    public string province = "";
    public string sex = "";

    public override string URL => "user/login/qq";
}

/// <summary>Login as a visitor.</summary>
public sealed class Http_Visitor : HttpOperate<QuorvaneToken>
{
    public string visitorId = "";

    public override string URL => "user/login/visitor";
}

/// <summary>Login with a WeChat account.</summary>
public sealed class Http_wechat : HttpOperate<QuorvaneToken>
{
    public string access_token = "";
    public string openid = "";

    public override string URL => "user/login/wechat";
}

/// <summary>Asks the version host of this environment and region whether this build may still be used.</summary>
public sealed class Http_CheckVersion : HttpOperate<Json_CheckVersion>
{
    public override string URL
    {
        get
        {
            var isDevelopment = UConfig.GetServerName().Contains("dev", StringComparison.OrdinalIgnoreCase);
            var region = AppConst.IsRegion_HK ? VeskRegion.TW : AppConst.Region;
            var pattern = UConfig.GetServerConfig()["VersionServer"].Text;
            var host = string.Format(pattern, isDevelopment ? "development" : "production", region.ToLowerInvariant());
            return IOTools.Combine(host, "version/getVersionInfo");
        }
    }
}
