namespace Vesk.App.Account;

/// <summary>Attaches a phone or a social account to the signed-in user, and announces the outcome as a message.</summary>
public sealed partial class BindBoard : VeskElement
{
    const string TakenByAnotherUser = "026010";
    const string BoundAlreadyText = "000261";
    const float SocialTapPause = 1;

    readonly Dictionary<string, Button> _thirdBtns = [];
    double _bindBtnEnableTime;
    string _bindPlatform = "";
    string _platformId = "";
    string _nickname = "";

    /// <summary>The pop-up that holds the board.</summary>
    public Node? _bindPanel { get; private set; }

    static SocialSdk Sdk => SocialSdk.Instance;

    VeskUser Me => app.userManager.me!;

    public void Init(Node bindPanel) => _bindPanel = bindPanel;

    public Button getBtnByName(string name) => _thirdBtns[name];

    public void SetListener(string btnName, Action callback) => getBtnByName(btnName).OnClick.Add(callback);

    public void BindBy_wechat() => AskForAccount(PlatformType.WeChat);

    public void BindBy_qq() => AskForAccount(PlatformType.QQ);

    public void BindBy_facebook()
    {
        Sdk.CancelAuthorize(PlatformType.Facebook);
        Sdk.GetUserInfo(PlatformType.Facebook);
    }

    public void BindBy_google() => PlatformCommunication.GetInstance().LoginByGoogle(OnUserInfo_google);

    public void OnSDKAuthComplete(int reqId, ResponseState state, PlatformType platform, JsonTree result)
    {
        if (state != ResponseState.Success)
            AppLog.Info($"The authorisation of {platform} has ended with {state}.");
        else if (ReaderOf(platform) is not null)
            Sdk.GetUserInfo(platform);
    }

    public void OnGetUserInfo(int reqId, ResponseState state, PlatformType platform, JsonTree result)
    {
        if (state == ResponseState.Success)
            ReaderOf(platform)?.Invoke(result);
    }

    public void OnUserInfo_wechat(JsonTree result) => BindAccount(result["unionid"], result["nickname"]);

    public void OnUserInfo_qq(JsonTree result) => BindAccount(Sdk.GetAuthInfo(PlatformType.QQ)["userID"], result["nickname"]);

    public void OnUserInfo_facebook(JsonTree result) => BindAccount(result["id"], result["name"]);

    public void OnUserInfo_google(string? js)
    {
        var account = JsonTree.Parse(js ?? "");
        BindAccount(account["openId"], account["nickname"]);
    }

    public void BindImmediately()
    {
        if (_platformId.Length == 0)
            return;
        var request = Post("user/bind")
            .set("platform", _bindPlatform).set("platformId", _platformId).set("userId", Me.id).set("nickname", _nickname);
        var account = _platformId;
        SendBind(request, _bindPlatform, ServerInterface.notyfyHttpError, name =>
        {
            Me.socialAccounts.Add(account);
            SocialAccount.RememberName(Me.socialAccounts, name);
        });
    }

    public void ShowSelfRebindDialog()
    {
        _ = new SelfRebindErrorMsg();
        MessageBox.Instance.Show(true)
            .Set(StrRes.Format(BoundAlreadyText, Me.wechat), StrRes.GetText(MessageBox.GotItText), MessageBoxPanel.Style.Blue);
    }

    protected override void OnCreate()
    {
        InitPhoneForm();
        foreach (var button in Node["_thirdParties"].Children)
        {
            _thirdBtns[button.Name] = button.Require<Button>();
            button.Active = AppConst.BindPlatforms.Contains(button.Name);
            SetListener(button.Name, () => OnSocialClick(button.Name));
        }

        Sdk.authHandler = OnSDKAuthComplete;
        Sdk.showUserHandler = OnGetUserInfo;
    }

    protected override void OnEnable()
    {
        input_TWphoneNum.Text = input_TWsmsCode.Text = "";
        Node.Require<Text>("Hint").Value = StrRes.GetText(Me.hasPhone ? "997521" : "990131");
        button_phoneLogin.Node.Require<Text>("Text").Value = StrRes.GetText(Me.hasPhone ? "990141" : "990132");
        foreach (var (platform, button) in _thirdBtns)
            button.Node["Caption"].ActiveOnly(Me.IsThirdPartyBinded(platform) ? "Bound" : "Free");
    }

    protected override void OnDisable() => HideTick();

    static HttpRequest Post(string path) => HttpRequest.Post(path).enableMask(true);

    static void SendBind(
        HttpRequest request, string platform, Action<string> onOtherError, Action<string>? onBound = null) => request
        .setOnResponse(reply =>
        {
            var nickname = reply["payload"]["nickname"].Text;
            onBound?.Invoke(nickname);
            _ = new BindSuccessMsg(platform, nickname);
        })
        .setOnError(code =>
        {
            if (code == TakenByAnotherUser)
                Refuse(platform);
            else
                onOtherError(code);
        })
        .send();

    /// <summary>The next tap asks for an account again, so that another one can be named.</summary>
    static void Refuse(string platform)
    {
        if (Enum.TryParse(platform, ignoreCase: true, out PlatformType type))
            Sdk.CancelAuthorize(type);
        _ = new BindOtherErrorMsg(platform);
    }

    static void AskForAccount(PlatformType platform)
    {
        if (Sdk.IsAuthorized(platform))
            Sdk.GetUserInfo(platform);
        else
            Sdk.Authorize(platform);
    }

    void OnSocialClick(string platform)
    {
        if (Clock.Time <= _bindBtnEnableTime)
            return;
        if (Me.IsThirdPartyBinded(platform))
        {
            ShowSelfRebindDialog();
            return;
        }

        _bindPlatform = platform;
        _platformId = "";
        _nickname = "";
        FlowOf(platform)?.Invoke();
        _bindBtnEnableTime = Clock.Time + SocialTapPause;
    }

    void BindAccount(JsonTree id, JsonTree nickname)
    {
        _platformId = id.Text;
        _nickname = nickname.Text;
        BindImmediately();
    }

    Action? FlowOf(string platform) => platform switch
    {
        VeskPlatform.wechat => BindBy_wechat,
        VeskPlatform.qq => BindBy_qq,
        VeskPlatform.facebook => BindBy_facebook,
        VeskPlatform.google => BindBy_google,
        _ => null,
    };

    Action<JsonTree>? ReaderOf(PlatformType platform) => platform switch
    {
        PlatformType.WeChat => OnUserInfo_wechat,
        PlatformType.QQ => OnUserInfo_qq,
        PlatformType.Facebook => OnUserInfo_facebook,
        _ => null,
    };
}
