using System.Collections;
using Vesk.App.Learning;

namespace Vesk.App.Account;

/// <summary>The first screen: version check, choice of the instrument, content update, logo, and then the sign-in.</summary>
public sealed partial class LoginPanel : Panel
{
    const string InstrumentPage = "开屏选择乐器界面";
    const string InstrumentClick = "选择乐器界面乐器点击事件";
    const string PrivacyEntry = "进入界面";
    const string QuitText = "990913";
    const string RetryText = "990056";
    const float PairOffset = 310;
    const float GrowthSeconds = 0.3f;
    const float HintDelay = 0.6f;
    const float HintFade = 0.2f;

    public LoginBoard loginBoard = null!;
    public CheckVersion checkVersion = null!;
    public Toggle toggle = null!;
    public Node userTermsGo = null!;
    public Node userManualGo = null!;
    public Node userManualEnglishGo = null!;
    public Node userTermsHintGo = null!;
    public Node userSDKGo = null!;
    public Node userListGo = null!;

    /// <summary>The sign-in with the stored token has begun, so a link that opened the app may be followed.</summary>
    [Scriptable]
    public bool deepLinkNeedJump;

    Node _contentT = null!;
    Toggle toggleForHuaWei = null!;
    Text hotUpdateHintText = null!;
    LuaPanel? _luaPanel;

    /// <summary>The instrument was chosen on this panel just now, which goes before what an account used last.</summary>
    public bool HasAskedForInstrument { get; private set; }

    Node TermsPage => AppConst.IsRegion_CN ? userTermsGo : userManualEnglishGo;

    public static LoginPanel? GetInstance() => Stage.Current.Live<LoginPanel>();

    public static void SendAppInitLog(string target) => new LogRequest("InitApp").set("target", target).send();

    public override void OnOpen()
    {
        TallyoInfo.GetInstance().AddTallyoInfo(TallyoKey.PrivacyClick, PrivacyEntry, PrivacyEntry, "登录页");
        app.canvasManager.isFirstTimeEnteringTopPanel = true;
        EncryptTool.RestoreOrRequestKey();
    }

    public override void OnClose()
    {
        SendAppInitLog("leaveLoginPanel");
        _luaPanel?.OnClose();
    }

    /// <summary>Steps that are over in a moment flash no words.</summary>
    public void SetHotUpdateHint(bool show, string msg)
    {
        if (show && !hotUpdateHintText.Node.Active)
        {
            hotUpdateHintText.Color = hotUpdateHintText.Color.WithAlpha(0);
            hotUpdateHintText.TweenAlpha(1, HintFade).Delay(HintDelay);
        }
        hotUpdateHintText.Node.Active = show;
        hotUpdateHintText.Value = msg;
    }

    /// <summary>The version may be used: go on to the choice of the instrument, or past it.</summary>
    public void OnAppUpdateFinished()
    {
        checkVersion.Node.Active = false;
        if (GlobalData.CurrentInstrument == Instrument.Null)
            OfferInstruments();
        else
            CheckClearAllAndABUpdate();
    }

    public void SelectInstrument(Instrument instrument)
    {
        var name = instrument.ToString();
        TallyoInfo.GetInstance().AddTallyoInfo(TallyoKey.SelectInstrument, InstrumentClick, "选择乐器", name);
        TallyoInfo.GetInstance().SendTallyo(TallyoKey.SelectInstrument);
        GlobalData.CurrentInstrument = instrument;
        Http_LogEvent.LogEventToServer("SelectInstrumentOnStart", name);
        TallyoSender.Send_Click(TallyoEventID.SelectInstrument, name);
        GlobalData.WritePrefs();

        foreach (var (choice, button) in InstrumentButtons())
        {
            button.OnClick.Clear();
            if (choice == instrument)
                FillScreenWith(button.Node);
        }
        CheckClearAllAndABUpdate();
    }

    /// <summary>Whoever has just agreed at the first start isn't asked again for the first sign-in.</summary>
    public void AcceptUserTerms() => toggleForHuaWei.IsOn = toggle.IsOn = true;

    /// <summary>Whether the terms are accepted; if not, the user is asked to accept them.</summary>
    public bool CheckUserTermsToggle()
    {
        var accepted = (AppConst.IsRegion_CN ? toggleForHuaWei : toggle).IsOn;
        userTermsHintGo.Active = !accepted;
        return accepted;
    }

    public void OpenUserTerms()
    {
        TallyoInfo.GetInstance().AddTallyoInfo(TallyoKey.PrivacyClick, PrivacyEntry, "点击事件", "点击隐私政策按钮");
        TallyoInfo.GetInstance().SendTallyo(TallyoKey.PrivacyClick);
        TermsPage.Active = true;
    }

    public void CloseUserTerms() => TermsPage.Active = false;
    public void OpenUserManual() => userManualGo.Active = true;
    public void CloseUserManual() => userManualGo.Active = false;
    public void OpenUserSDK() => userSDKGo.Active = true;
    public void CloseUserSDK() => userSDKGo.Active = false;
    public void OpenUserList() => userListGo.Active = true;
    public void CloseUserList() => userListGo.Active = false;
    public void CloseUserTermsHint() => userTermsHintGo.Active = false;

    /// <summary>Called by name when the platform has asked for its phone permission, whatever the answer.</summary>
    public void CheckPhonePermissionCallback(string state) => StoredSettings.SetString("androidPop", "carriedOut");

    protected override void OnCreate()
    {
        Logger.Log("launch", "LoginPanel created");
        _contentT = Node["_content"];
        toggleForHuaWei = Node["_withToggleForHuaWei"].GetBelow<Toggle>()!;
        toggleForHuaWei.IsOn = false;
        MakeHintLabel();
        _contentT.HideAllChildren();
        loginBoard.Init(this);
        // A sign-in whose maps don't arrive has failed like any other, and must not end on the logo.
        app.playgroundManager.Abandoned += onAutoLoginFail;
        Stage.Screen.Resized += SettleLogo;

        CheckVersion();
        ServerNotice.ShowNext();
        ThemeIniter.InitThemeConfig(ResLoader.GetDataBundle());
    }

    protected override void OnDestroy()
    {
        RestoreCanvasMatch();
        Stage.Screen.Resized -= SettleLogo;
        Stage.Live<PlaygroundManager>()?.Abandoned -= onAutoLoginFail;
        Stage.Live<VideoManager>()?.StopVideoPlayer();
    }

    void FillScreenWith(Node card)
    {
        var screen = Stage.Root.Size;
        card.MoveToFront();
        var scale = 1.1f * Math.Max(screen.X / card.Width, screen.Y / card.Height);
        card.TweenPosition((card.Pivot - new Vector2(0.5f)) * card.Size * scale, GrowthSeconds);
        card.TweenScale(scale, GrowthSeconds);
    }

    void MakeHintLabel()
    {
        var label = _contentT["_instruments/Text"].Clone(Node);
        label.SetAnchor(new Vector2(0.5f, 0));
        label.Pivot = new Vector2(0.5f, 0);
        label.Size = new Vector2(2000, 60);
        label.AnchoredPosition = Vector2.Zero;
        label.Active = false;
        hotUpdateHintText = label.Require<Text>();
        hotUpdateHintText.FontSize = 35;
    }

    IEnumerable<(Instrument Instrument, Button Button)> InstrumentButtons() =>
        from instrument in Enum.GetValues<Instrument>()
        where instrument != Instrument.Null
        select (instrument, _contentT.Require<Button>($"_instruments/_{instrument.ToString().ToLowerInvariant()}"));

    public void OfferInstruments()
    {
        Funnels.Report(TallyoKey.SelectInstrument, ("选择乐器页面", "进入开屏选择乐器页面"));
        TallyoInfo.GetInstance().AddTallyoInfo(TallyoKey.SelectInstrument, InstrumentClick, InstrumentClick, "开屏选择乐器页面");
        Tallyo.PageBegin(InstrumentPage);
        HasAskedForInstrument = true;

        var choice = _contentT.ActiveOnly("_instruments")!;
        foreach (var (instrument, button) in InstrumentButtons())
            button.OnClick.Add(() => SelectInstrument(instrument));
        if (AppConst.IsRegion_CN)
            return;

        choice["_musicality"].Active = choice["_keyboard"].Active = choice["title_CN"].Active = false;
        choice["title_TW"].Active = true;
        choice["_guitar"].AnchoredPosition = new Vector2(-PairOffset, 0);
        choice["_ukulele"].AnchoredPosition = new Vector2(PairOffset, 0);
    }

    /// <summary>Without this step the launch cannot go on, so the user may only try again or leave.</summary>
    void OfferRetry(string textId, Action retry) => StartRoutine(AskUntilAnswered(textId, retry));

    // Another failed request may take the box over; the question comes back when that has been closed.
    IEnumerator AskUntilAnswered(string textId, Action retry)
    {
        Action? answer = null;
        while (answer is null)
        {
            MessageBox.Instance.Show(true)
                .Set(StrRes.GetText(textId), StrRes.GetText(QuitText), StrRes.GetText(RetryText), MessageBoxPanel.Style.Blue)
                .SetErrorCode(textId)
                .SetLeftButtonAction(() => answer = Stage.Quit)
                .SetRightButtonAction(() => answer = retry);
            yield return Wait.While(() => MessageBox.Instance.IsShow && !Disk.HasRoomAgain);
            if (Disk.HasRoomAgain)
                answer ??= retry;
        }

        MessageBox.Instance.Hide();
        answer();
    }
}
