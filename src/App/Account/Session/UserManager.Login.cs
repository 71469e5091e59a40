namespace Vesk.App.Account;

// A sign-in loads the profile, then the mails, then the week. The transport drops what an earlier sign-in still awaits.
public sealed partial class UserManager
{
    const string TokenItem = "quorvaneToken";
    const string LoginLog = "userLoginLoadingDuration";
    const string SignInAgainText = "301405";

    string? loginLogId;

    /// <summary>The session token that the next start signs in with.</summary>
    [NotScriptable]
    public static string StoredToken
    {
        get => ProtectedStorage.Installation.Get(TokenItem);
        set => ProtectedStorage.Installation.Set(TokenItem, value);
    }

    /// <summary>Everything that a sign-in loads has arrived.</summary>
    public bool IsSignedIn { get; private set; }

    public Action? LoginCompleteCallback { get; set; }
    public Action? LoginFailCallback { get; set; }

    public void Login(string token, Action? loginCompleteCallback, Action? loginFailCallback)
    {
        var user = me = new VeskUser { quorvaneToken = token };
        LoginCompleteCallback = loginCompleteCallback;
        LoginFailCallback = loginFailCallback;
        IsSignedIn = false;

        loginLogId = null;
        new LogRequest(LoginLog).BeginDuration(logId => loginLogId = logId);
        TallyoSender.Send_Login($"{LoginLog}-{Http_Field.nullStr}");
        SendForLogin(ProfileRequest(user), profile => OnProfile(user, profile));
    }

    /// <summary>Loads the profile again without blocking the screen.</summary>
    public void RefreshUserProfile(Action? action = null)
    {
        if (me is not { } user)
            return;
        var request = ProfileRequest(user);
        request._needToWaitReturnData = false;
        request.Send(profile =>
        {
            if (!Accept(profile))
                return;
            user.SetData(profile);
            action?.Invoke();
        });
    }

    static Http_profile ProfileRequest(VeskUser user)
    {
        var request = new Http_profile { token = user.quorvaneToken, requestLodId = EncryptTool.k.Length == 0 };
        request.setTxtKey("100505");
        return request;
    }

    void SendForLogin<S>(HttpOperate<S> request, Action<S> onReply) where S : class, new()
    {
        request.SetHttpErrorHandle(OnLoginFail);
        request.SetOnNetError(() =>
        {
            // The token is still good, so this box does not sign out.
            ServerInterface.notifyNetError(request.URL);
            LoginFailCallback?.Invoke();
        });
        request.Send(onReply);
    }

    bool Accept(Json_UserProfile profile)
    {
        if (profile._id.Length == 0)
            OnLoginFail("用户信息获取失败");
        else if (profile.lodId.Length > 0)
            EncryptTool.OnKey(new NullData_K { lodId = profile.lodId });
        return profile._id.Length > 0;
    }

    void OnProfile(VeskUser user, Json_UserProfile profile)
    {
        if (!Accept(profile))
            return;

        // The profile tells of the instrument with which it was asked for, so another one asks again.
        var instrument = GlobalData.CurrentInstrument;
        if (LoginPanel.GetInstance() is not { HasAskedForInstrument: true })
            GlobalData.RestoreInstrumentOf(profile._id);
        if (GlobalData.CurrentInstrument != instrument)
        {
            SendForLogin(ProfileRequest(user), again => OnProfile(user, again));
            return;
        }

        profile.abTestingFlags.ForEach(TallyoSender.Send_ABTest);
        new Http_TeachingAssistant { userId = profile._id }.Send(assistant =>
        {
            user.SetData(assistant);
            GlobalData.teachingAssistantWxId = assistant.wechat;
        });
        EndLoginLog();
        user.SetData(profile);
        SocialAccount.RememberName(user.socialAccounts, profile.nickname);
        BeginRunningLog(user);
        KeepVisitorReachable();
        Stage.Live<ResourceManager>()?.LoadAvatar(profile.avatar);
        Stage.Live<ResourceManager>()?.LoadMissingFingerKinds();
        SendForLogin(new Http_listAllUnreadAnnouncementsByUserId { userId = user.id }, mails => OnMails(user, mails));
        LoadExperiments(user);
    }

    // Nothing but the device's id leads to a visitor's account. After a loss, the new id is to lead there too.
    static void KeepVisitorReachable()
    {
        if (VeskPlatform.getLoginType() != VeskPlatform.visitor || DeviceIdentity.KnowsVisitor)
            return;
        HttpRequest.Post("user/bind").set("platform", VeskPlatform.visitor).set("visitorId", DeviceIdentity.VisitorId)
            .mustArrive().setOnError(_ => { }).send();
    }

    void OnMails(VeskUser user, Json_listAllUnreadAnnouncementsByUserId mails)
    {
        user.SetData(mails);
        SendForLogin(new Http_listWeeklyHistoryByUserId { userId = user.id }, week =>
        {
            user.SetData(week);
            IsSignedIn = true;
            LoginFailCallback = null;
            LoginCompleteCallback?.Invoke();
        });
    }

    void EndLoginLog()
    {
        if (loginLogId is null)
            return;
        new LogRequest(LoginLog).set("logId", loginLogId).send();
        TallyoSender.Send_Login($"{LoginLog}-{loginLogId}");
    }

    void LoadExperiments(VeskUser user) =>
        HttpRequest.Get("experiments/getCurrent", Server.LogServer)
            .set("userId", user.id)
            .setOnResponse(reply =>
            {
                if (me == user)
                    GlobalData.experiment = reply["payload"]["experiments"] is { Exists: true } found ? found : new JsonTree();
            })
            .send();

    void OnLoginFail(string eMsg)
    {
        var code = ServerInterface.CodeOf(eMsg);
        var textId = code.Length > 0 ? StrRes.GetUniformId(code) : ServerInterface.UnknownErrorId;
        ServerInterface.DefaultHttpErrorRecieve(StrRes.GetText(textId), StrRes.GetText(SignInAgainText), textId)
            .SetRightButtonAction(LogOutReset);
        LoginFailCallback?.Invoke();
    }
}
