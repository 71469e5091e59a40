namespace Vesk.App.Account;

/// <summary>How a request to an account service ended.</summary>
public enum ResponseState
{
    Success,
    Fail,
    Cancel,
}

/// <summary>Hears a result of the social sign-in; the members of <paramref name="result"/> are the platform's own.</summary>
public delegate void SocialHandler(int reqId, ResponseState state, PlatformType platform, JsonTree result);

/// <summary>Sign-in with WeChat, QQ and Facebook, answered by the local sign-in window in each platform's own terms.</summary>
public sealed class SocialSdk
{
    /// <summary>There is one slot of each kind; the board that filled it last gets the results.</summary>
    public SocialHandler? authHandler;

    public SocialHandler? showUserHandler;

    readonly Dictionary<PlatformType, SocialAccount> authorized = [];
    int lastRequest;

    public SocialSdk() => MessageManager.RegisterMessage(typeof(SessionEndedMessage), _ => authorized.Clear());

    public static SocialSdk Instance => Stage.Current.Shared<SocialSdk>();

    public bool IsAuthorized(PlatformType platform) => authorized.ContainsKey(platform);

    public void CancelAuthorize(PlatformType platform) => authorized.Remove(platform);

    public JsonTree GetAuthInfo(PlatformType platform) =>
        authorized.TryGetValue(platform, out var account) ? new JsonTree { ["userID"] = account.platformId } : new JsonTree();

    public void Authorize(PlatformType platform) =>
        Ask(platform, state => Report(authHandler, state, platform, GetAuthInfo(platform)));

    /// <summary>Asks for authorisation first, if there is none.</summary>
    public void GetUserInfo(PlatformType platform)
    {
        if (IsAuthorized(platform))
            Stage.Current.Post(() => Answer(ResponseState.Success));
        else
            Ask(platform, Answer);

        void Answer(ResponseState state) =>
            Report(showUserHandler, state, platform, UserInfo(platform, authorized.GetValueOrDefault(platform) ?? new()));
    }

    static JsonTree UserInfo(PlatformType platform, SocialAccount account) => platform switch
    {
        PlatformType.WeChat => new()
        {
            ["unionid"] = account.platformId,
            ["nickname"] = account.nickname,
            ["headimgurl"] = account.avatar,
        },
        PlatformType.QQ => new() { ["nickname"] = account.nickname, ["figureurl_qq"] = account.avatar },
        _ => new()
        {
            ["id"] = account.platformId,
            ["name"] = account.nickname,
            ["picture"] = new JsonTree { ["data"] = new JsonTree { ["url"] = account.avatar } },
        },
    };

    void Ask(PlatformType platform, Action<ResponseState> onAnswer) =>
        SocialSignInWindow.Open(VeskPlatform.KeyOf(platform), (state, account) =>
        {
            if (account is not null)
                authorized[platform] = account;
            onAnswer(state);
        });

    void Report(SocialHandler? handler, ResponseState state, PlatformType platform, JsonTree success) =>
        handler?.Invoke(++lastRequest, state, platform, state == ResponseState.Success ? success : new() { ["msg"] = "denied" });
}
