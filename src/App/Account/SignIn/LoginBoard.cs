using Vesk.App.Guidance;

namespace Vesk.App.Account;

/// <summary>The board of the ways to sign in. Each of them ends with a session token, which <see cref="Login"/> takes.</summary>
[Scriptable]
public sealed partial class LoginBoard : VeskElement
{
    /// <summary>This file in the data folder marks that somebody has signed in on this device.</summary>
    public const string SignedInMarker = "__disable_privacy_on_launch";

    const string Page = "登录界面";
    const string HuaweiChannel = "vesk_huawei";
    const string OppoChannel = "vesk_oppo";
    const string SearchChannel = "vesk_02_toutiaosousuo";

    readonly Dictionary<string, Button> _loginBtns = [];
    LoginPanel loginPanel = null!;

    /// <summary>A newcomer has signed up on a computer where somebody else has chosen the instrument.</summary>
    bool IsToChooseInstrument =>
        Node.ActiveInHierarchy && !loginPanel.HasAskedForInstrument && !GlobalData.KnowsInstrumentOf(ServerInterface.getUserId())
        && GuideManager.IsPending(NavigationProgressDefine.flow1);

    /// <summary>Prepares the board, which stays hidden until it is opened.</summary>
    public void Init(LoginPanel panel)
    {
        loginPanel = panel;
        Tallyo.PageBegin(Page);
        Funnels.Report(TallyoKey.Login, ("访问登录页面", "进入登陆页面"), ("访问登录页面Source", "启动时访问登录页面"));

        Node.Active = false;
        foreach (var child in Node["_thirdParties"].Children)
        {
            _loginBtns[child.Name] = child.Require<Button>();
            InitLoginBtn(child.Name);
        }
    }

    public void OpenAndInit(LoginPanel loginPanel)
    {
        this.loginPanel = loginPanel;
        Node.Active = true;
        Node["Learner"].ActiveOnly($"{GlobalData.CurrentInstrument}");
        ChannelType();
        SafeAddListener(button_phoneLogin, LoginUserByPhone);
        SafeAddListener(button_getSMSCode, GetSMSCode);
        SocialSdk.Instance.authHandler = OnSDKAuthComplete;
        SocialSdk.Instance.showUserHandler = OnGetUserInfo;
    }

    public void Login(string? token)
    {
        if (IsDestroyed)
            return;
        if (string.IsNullOrEmpty(token))
        {
            Logger.Log("debug", "Get Null Token!");
            OnLoginFail();
            return;
        }

        // After a start that couldn't sign in, somebody else may do so without a sign-out, or begin another way and give it up.
        if (token != UserManager.StoredToken)
            UserManager.ForgetLearner();
        else if (VeskPlatform.LastWay.Length > 0)
            VeskPlatform.writeLoginType(VeskPlatform.LastWay);
        AtomicFile.TryWrite(Path.Combine(UConfig.DataFolder, SignedInMarker), "a");
        UserManager.StoredToken = token;
        PushRegister.Register("", token);
        SmsNotice.Dismiss();

        var loginType = VeskPlatform.LastWay = VeskPlatform.getLoginType();
        TallyoSender.Send_Login(loginType);
        Funnels.Report(TallyoKey.Login, ("登陆", "登陆方式"), ("登陆LoginType", loginType));
        app.userManager.Login(token, ToNextPanel, OnLoginFail);
    }

    public void OnLoginFail() => LoginPanel.GetInstance()?.onAutoLoginFail();

    /// <summary>The session is loaded: a newcomer gets the first-run tour, everybody else the home screen.</summary>
    public void ToNextPanel()
    {
        if (Node.ActiveInHierarchy)
            Tallyo.PageEnd(Page);
        Logger.Log("debug", "ToNextPanel()");
        if (IsToChooseInstrument)
        {
            Node.Active = false;
            GlobalData.ClearInstrument();
            loginPanel.OfferInstruments();
            return;
        }

        GlobalData.WritePrefs();
        if (GlobalData.IsMusicality)
            LuaUtils.CallGlobal("LoadMusicalityMapData");
        else
            EnterWorlds();
        OfferLogViewer();
    }

    /// <summary>Runs the action if the terms are accepted.</summary>
    public void DoLogin(Action login)
    {
        if (loginPanel.CheckUserTermsToggle())
            login();
    }

    public void SetLoginBtnActive(string loginBtnName, bool active) =>
        _loginBtns.GetValueOrDefault(loginBtnName)?.Node.Active = active;

    public void InitLoginBtn(string loginBtnName) =>
        SafeAddListener(_loginBtns.GetValueOrDefault(loginBtnName), () => DoLogin(() =>
        {
            VeskPlatform.writeLoginType(loginBtnName);
            MethodOf(loginBtnName)?.Invoke();
        }));

    /// <summary>Lays the board out for the ways to sign in that this sales channel offers.</summary>
    public void ChannelType()
    {
        var platforms = AppConst.LoginPlatforms;
        refreshLayout(app.channelType switch
        {
            HuaweiChannel => [VeskPlatform.huawei, .. platforms[1..^1], platforms[0]],
            OppoChannel => [.. platforms[..^1], VeskPlatform.oppo],
            SearchChannel => [VeskPlatform.qq, VeskPlatform.wechat, VeskPlatform.visitor],
            _ => platforms,
        });
        foreach (var (name, button) in _loginBtns)
            button.Node["Last"].Active = name == VeskPlatform.LastWay;
        Node["PhoneWasLast"].Active = VeskPlatform.LastWay == VeskPlatform.phone;
    }

    public void refreshLayout(string[] btns)
    {
        var hasApple = btns.Contains(VeskPlatform.apple);
        Node.Get<SnapShotMgr>()?.Apply(hasApple ? "appleLayout" : "noneAppleLayout");
        ShowPhoneForm();
        Node["_userTerms"].ActiveOnly(AppConst.IsRegion_CN ? "_withToggleForHuaWei" : "_withToggle");

        string[] foreign = [.. AppConst.ForeignPlatforms.Where(platform => SocialAccount.Known(platform).Count > 0)];
        foreach (var (name, button) in _loginBtns)
            button.Node.Active = btns.Contains(name) || foreign.Contains(name);
        var (first, rightEnd, scale) = hasApple ? (new Vector2(183.756f, -126), 844.26f, 1)
            : foreign.Length > 0 ? (new Vector2(130, -70), 690, 0.86f)
            : (new Vector2(141.45f, -70), 830.34f, 1.03f);
        foreach (var (index, name) in btns.Where(name => name != VeskPlatform.apple).Index())
        {
            _loginBtns[name].Node.AnchoredPosition = first + new Vector2((rightEnd - first.X) / 2 * index, 0);
            _loginBtns[name].Node.SetScale(scale);
        }
        foreach (var (index, name) in foreign.Index())
            ShowAsSymbol(_loginBtns[name].Node, new Vector2(rightEnd + 150 + index * 84, first.Y), scale);

        if (app.channelType == SearchChannel)
            SetLoginBtnActive(VeskPlatform.wechat, false);
        Node.GetAllBelow<ButtonScaleWhenPressed>().ForEach(effect => effect.ResetScaleFactor());
        Node.GetAllBelow<Shake>().ForEach(shake => shake.ResetShakePosition());
    }

    /// <summary>A way of the other region, for whoever has come from there.</summary>
    static void ShowAsSymbol(Node button, Vector2 place, float scale)
    {
        var symbol = button["Symbol"];
        button["Text"].Active = false;
        button["Last"].X = symbol.X;
        button.Width = symbol.Width + 2 * symbol.X;
        button.AnchoredPosition = place;
        button.SetScale(scale);
    }

    static void SafeAddListener(Button? button, Action callback) => button?.OnClick.SafeAddListener(callback);

    static void OfferLogViewer()
    {
        if (UserManager.StoredToken is not { Length: > 0 } token)
            return;
        new Http_profile { token = token }.Send(profile =>
        {
            if (profile.enableTrack)
                LogViewer.Create();
        });
    }

    void EnterWorlds()
    {
        GlobalData.WriteCourseGradePrefs();
        if (GuideManager.IsPending(NavigationProgressDefine.flow1))
        {
            app.playgroundManager.LoadAllMap(() => VeskApplication.instance.guideManager.GuideItem.Maps.TopPanelFlowGuide());
            return;
        }

        Logger.Log("debug", "ToTopPanel()");
        GuideManager.MarkDone(NavigationProgressDefine.toppanel);
        app.playgroundManager.LoadAllMap(ToTopPanel);
    }

    void ToTopPanel()
    {
        Logger.Log("debug", "SwitchPanel()");
        app.canvasManager.SwitchPanel(VeskPanel.TopPanel);
    }
}
