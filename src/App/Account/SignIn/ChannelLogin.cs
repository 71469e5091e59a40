namespace Vesk.App.Account;

/// <summary>Sign-in with the account of the store that the app came from, answered by the local sign-in window.</summary>
public static class ChannelLogin
{
    /// <summary>The object of that name gets the answer in its store's form; after a refusal it gets the empty text.</summary>
    public static void Login(string receiver)
    {
        if (receiver.Length == 0)
            return;

        var stage = Stage.Current;
        if (receiver == PlatformCommunication.ObjName)
            RequestUserInfo(VeskPlatform.google, json => stage.Send(receiver, "OnChannelUserInfo", json));
        else if (AppConst.IsHuaWei)
            Ask(VeskPlatform.huawei, Huawei, result => stage.Send(receiver, nameof(LoginBoard.OtherThirdSignIn), result));
        else
            Ask(VeskPlatform.oppo, Oppo, result => stage.Send(receiver, nameof(LoginBoard.OppoSignIn), result));
    }

    /// <summary>Answers with the JSON text of a Google or Apple account.</summary>
    public static void RequestUserInfo(string platform, Action<string> onAnswer) => Ask(platform, AsJson, onAnswer);

    static void Ask(string platform, Func<SocialAccount, string> describe, Action<string> onAnswer) =>
        SocialSignInWindow.Open(platform, (_, account) => onAnswer(account is null ? "" : describe(account)));

    static string AsJson(SocialAccount account) =>
        new JsonTree { ["openId"] = account.platformId, ["nickname"] = account.nickname, ["avatar"] = account.avatar }.ToString();

    static string Huawei(SocialAccount account) => AsList(account.nickname, account.platformId, "", account.avatar, "");

    static string Oppo(SocialAccount account) =>
        AsList(account.platformId, "", account.nickname, "", "", AppConst.channelType ?? "", "");

    // The stores' lists know no escaping, so a comma in a name becomes a wide one.
    static string AsList(params string[] fields) => string.Join(',', fields.Select(field => field.Replace(',', '，')));
}
