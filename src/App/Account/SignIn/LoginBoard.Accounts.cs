using System.Text.RegularExpressions;

namespace Vesk.App.Account;

// Social accounts, store accounts and the visitor: each exchanges an account's id for a session token.
public sealed partial class LoginBoard
{
    const string UnknownSex = "2";

    static SocialSdk Sdk => SocialSdk.Instance;

    public void LoginBy_wechat()
    {
        if (!Sdk.IsAuthorized(PlatformType.WeChat))
        {
            Sdk.Authorize(PlatformType.WeChat);
            return;
        }

        Sdk.CancelAuthorize(PlatformType.WeChat);
        Sdk.GetUserInfo(PlatformType.WeChat);
    }

    public void LoginBy_qq()
    {
        Sdk.CancelAuthorize(PlatformType.QQ);
        Sdk.Authorize(PlatformType.QQ);
    }

    public void LoginBy_facebook()
    {
        if (Sdk.IsAuthorized(PlatformType.Facebook))
            Sdk.GetUserInfo(PlatformType.Facebook);
        else
            Sdk.Authorize(PlatformType.Facebook);
    }

    public void LoginBy_google() => PlatformCommunication.GetInstance().LoginByGoogle(OnUserInfo_GooglePlus);

    public void LoginBy_apple() => PlatformCommunication.GetInstance().LoginByApple(OnUserInfo_apple);

    public void LoginBy_huawei() => LoginByHuawe_Oppo_Visitor();
    public void LoginBy_oppo() => LoginByHuawe_Oppo_Visitor();
    public void LoginBy_visitor() => LoginByHuawe_Oppo_Visitor();

    /// <summary>A store's build signs in with the store's account where all others offer the visitor.</summary>
    public void LoginByHuawe_Oppo_Visitor() => DoLogin(() =>
    {
        if (app.channelType is HuaweiChannel or OppoChannel)
        {
            VeskPlatform.writeLoginType(app.channelType == HuaweiChannel ? VeskPlatform.huawei : VeskPlatform.oppo);
            AndroidAgent.Login(Node.Name);
            return;
        }

        VeskPlatform.writeLoginType(VeskPlatform.visitor);
        new Http_Visitor { visitorId = DeviceIdentity.VisitorId }.Send(OnGetQuorvaneToken);
    });

    public void OnSDKAuthComplete(int reqId, ResponseState state, PlatformType platform, JsonTree result)
    {
        if (Succeeded(state, platform, result, "AuthCancel"))
            Sdk.GetUserInfo(platform);
    }

    public void OnGetUserInfo(int reqId, ResponseState state, PlatformType platform, JsonTree result)
    {
        if (!Succeeded(state, platform, result, "GetUserInfoCancel"))
            return;
        Action<JsonTree>? exchange = platform switch
        {
            PlatformType.WeChat => OnUserInfo_wechat,
            PlatformType.QQ => OnUserInfo_qq,
            PlatformType.Facebook => OnUserInfo_facebook,
            _ => null,
        };
        exchange?.Invoke(result);
    }

    public void OnUserInfo_wechat(JsonTree info) =>
        GetQuorvaneTokenByAndriodWechat(
            info["unionid"].Text, info["nickname"].Text, info["headimgurl"].Text, info["province"].Text, info["sex"].Text);

    public void OnUserInfo_qq(JsonTree info) =>
        GetQuorvaneTokenByQQ(
            Sdk.GetAuthInfo(PlatformType.QQ)["userID"].Text, Unescape(info["nickname"].Text), info["figureurl_qq"].Text,
            Unescape(info["province"].Text), info["gender_type"].Text);

    public void OnUserInfo_facebook(JsonTree info) =>
        RequestToken(VeskPlatform.facebook, info["id"], info["name"], info["picture"]["data"]["url"]);

    public void OnUserInfo_GooglePlus(string json) => RequestToken(VeskPlatform.google, json);

    public void OnUserInfo_apple(string json) => RequestToken(VeskPlatform.apple, json);

    /// <summary>The answer of the Huawei account service.</summary>
    public void OtherThirdSignIn(string result)
    {
        if (result.Split(',') is [var nickname, var openid, _, var avatar, var sex, ..])
            new Http_HuaWei { nickname = nickname, openid = openid, avatar = avatar, sex = sex }.Send(OnGetQuorvaneToken);
    }

    public void OppoSignIn(string result)
    {
        if (result.Split(',') is not [var openid, var token, var nickname, var email, var mobile, var channel, var adId, ..])
            return;
        new Http_Oppo
        {
            openid = openid, token = token, nickname = nickname, email = email, mobile = mobile, channel = channel, adId = adId,
            sex = UnknownSex,
        }.Send(OnGetQuorvaneToken);
    }

    /// <summary>An account service may also answer with a finished session token.</summary>
    public void OnToken(string token)
    {
        if (token.Length > 0)
            Login(token);
    }

    public void GetQuorvaneTokenByWechat(string access_token, string openid) =>
        new Http_wechat { access_token = access_token, openid = openid }.Send(OnGetQuorvaneToken);

    public void GetQuorvaneTokenByAndriodWechat(string unionId, string nickname, string avatar, string province, string sex) =>
        new Http_AndriodWechat { wechatUnionId = unionId, nickname = nickname, avatar = avatar, province = province, sex = sex }
            .Send(OnGetQuorvaneToken);

    public void GetQuorvaneTokenByQQ(string openid, string nickname, string avatar, string province, string sex) =>
        new Http_QQ { openid = openid, nickname = nickname, avatar = avatar, province = province, sex = sex }
            .Send(OnGetQuorvaneToken);

    public void OnGetQuorvaneToken(QuorvaneToken data) => Login(data.token);

    static bool Succeeded(ResponseState state, PlatformType platform, JsonTree result, string cancelLine)
    {
        AppLog.Info($"{state} {platform}");
        if (state == ResponseState.Fail)
            AppLog.Info($"AuthFail:{result["msg"].Text} {result["stack"].Text}");
        else if (state == ResponseState.Cancel)
            AppLog.Info(cancelLine);
        return state == ResponseState.Success;
    }

    /// <summary>QQ writes its texts with escape sequences; a lone backslash in a name is none.</summary>
    static string Unescape(string text)
    {
        try
        {
            return Regex.Unescape(text);
        }
        catch (ArgumentException)
        {
            return text;
        }
    }

    Action? MethodOf(string platform) => platform switch
    {
        VeskPlatform.wechat => LoginBy_wechat,
        VeskPlatform.qq => LoginBy_qq,
        VeskPlatform.facebook => LoginBy_facebook,
        VeskPlatform.google => LoginBy_google,
        VeskPlatform.apple => LoginBy_apple,
        VeskPlatform.huawei => LoginBy_huawei,
        VeskPlatform.oppo => LoginBy_oppo,
        VeskPlatform.visitor => LoginBy_visitor,
        _ => null,
    };

    void RequestToken(string platform, string json)
    {
        if (JsonTree.Parse(json) is { IsObject: true } account)
            RequestToken(platform, account["openId"], account["nickname"], account["avatar"]);
    }

    void RequestToken(string platform, JsonTree openid, JsonTree nickname, JsonTree avatar) =>
        HttpRequest.Get($"/user/login/{platform}").enableMask(true)
            .set("openid", openid).set("nickname", nickname).set("avatar", avatar.IsText ? avatar : null)
            .setOnResponse(reply => Login(reply["payload"]["token"].Text))
            .send();
}
