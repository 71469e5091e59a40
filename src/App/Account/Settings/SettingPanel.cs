using System.Collections;

namespace Vesk.App.Account;

/// <summary>The settings: a list of items with pages laid over it. Its script adds entries of its own.</summary>
public sealed class SettingPanel : LuaPanel
{
    const string Page = "设置界面";
    internal const string FunnelEntry = "进入界面";

    public Text versionText = null!;
    public Text versionDescribeText = null!;
    public Text detectionDescribeText = null!;
    public Toggle musicToggle = null!;
    public Toggle sfxToggle = null!;

    Node settingItems = null!;
    Node _regionSubPanel = null!;
    bool isVisitorWarned;

    VeskUser Me => app.userManager.me!;
    Node _treasureBoxItem => settingItems["TreasureBox"];
    Node _detectionItem => settingItems["Detection"];
    Text veskIDDescribeText => settingItems.Require<Text>("VeskID/DescribeText");
    Text teachIdText => settingItems.Require<Text>("CopyWeChat_ID/DescribeText");
    Text pushDescribeText => settingItems.Require<Text>("Push/DescribeText");
    Button veskIDBtn => settingItems.Require<Button>("VeskID/veskBtn");

    public override void OnOpen()
    {
        TallyoInfo.GetInstance().AddTallyoInfo(TallyoKey.PrivacyClick, FunnelEntry, FunnelEntry, "设置页");
        Tallyo.PageBegin(Page);
        versionText.Value = versionDescribeText.Value = AppConst.Version;
        veskIDDescribeText.Value = StrRes.Format("300966", Me.veskId);
        Node.Require<SettingsPages>().DisableBounced();
        InitItemList();
        InitAudio();
        base.OnOpen();
    }

    public override void OnResume()
    {
        base.OnResume();
        SetDetectionText();
        SetPushState();
    }

    // The script isn't told.
    public override void OnClose() => Tallyo.PageEnd(Page);

    public void OnClickReturnBtn() => app.canvasManager.SwitchToLastSwitchedPanel();

    public void MusicToggle(bool isOn)
    {
        ReportClick(isOn ? "backgroundMusic-on" : "backgroundMusic-off", "设置-音效设置-音乐");
        app.audioManager.MusicMute = !isOn;
        AudioManager.MusicSwitch.IsOn = isOn;
    }

    public void SFXToggle(bool isOn)
    {
        ReportClick(isOn ? "music-on" : "music-off", "设置-音效设置-音效");
        app.audioManager.SFXMute = !isOn;
        AudioManager.SfxSwitch.IsOn = isOn;
    }

    public void StartDetect()
    {
        // Without a microphone the latency is set by eye and ear.
        if (PermissionUtils.HasMicrophone)
            PlatformCommunication.GetInstance().CheckPermission(Node.Name, _ => OpenDetection(), PermissionUtils.Microphone);
        else
            OpenDetection();
    }

    public void Evaluate()
    {
        ReportClick("support", "设置-支持");
        AndroidAgent.ToMark();
    }

    public void OpenCancelationAccountPanel() => Node["_cancellationAccount"].Active = true;

    public void LogOut()
    {
        ReportClick("logout", "设置-退出账号");
        if (app.userManager.IsUnboundVisitor && !isVisitorWarned)
        {
            isVisitorWarned = true;
            app.canvasManager.PushPanel(VeskPanel.VisitorModePointOutPanel);
            return;
        }

        if (AppConst.IsHuaWei || AppConst.IsGoogle)
            AndroidAgent.Logout();
        File.Delete(Path.Combine(UConfig.DataFolder, LoginBoard.SignedInMarker));
        app.userManager.LogOutReset();
    }

    public void SetDetectionText() =>
        detectionDescribeText.Value = StrRes.GetText(AndroidAgent.CheckIfNeedToMeasureLatency() ? "300938" : "300948");

    public void SetPushState() =>
        pushDescribeText.Value = StrRes.GetText(AndroidAgent.IsNotificationEnabled() ? "300939" : "300941");

    internal static void ReportClick(string action, string click)
    {
        new LogRequest("clickSettingPanelActionButton").set("action", action).send();
        TallyoSender.Send_Click(click);
    }

    protected override void OnCreate()
    {
        settingItems = Node["ScrollView/SettingList"];
        InitBind();
        InitCancelationAccount();
        InitRegion();
        settingItems["Account"].Add<AccountItem>();
        teachIdText.Value = AppConst.IsRegion_CN ? StrRes.Format("300924", Me.wechat) : $"微信號：{Me.wechat}";
        veskIDBtn.OnClick.Add(CopyVeskId);
        settingItems.Require<Button>("Push/PushBtn").OnClick.Add(() => RestartRoutine(ChangeNotifications()));
    }

    void OpenDetection()
    {
        if (!IsDestroyed)
            app.canvasManager.PushPanel(VeskPanel.LatencyMeasurePanel);
    }

    void InitBind()
    {
        var bindPanel = Node["_bindPanel"];
        bindPanel.Active = false;
        bindPanel.GetOrAdd<BindSubPanel>().SettingsPanel = this;
        settingItems["Bind"].Add<BindItem>().Init(bindPanel);
    }

    void InitCancelationAccount() => Node["_cancellationAccount"].GetOrAdd<CancelationAccountSubPanel>().Init(this);

    // Whether the region can be changed is for the script to say, which brings an entry of its own.
    void InitRegion()
    {
        _regionSubPanel = Node["_regionSubPanel"];
        _regionSubPanel.Active = false;
        _regionSubPanel.GetOrAdd<RegionSubPanel>();
        settingItems.Find("_region")?.Destroy();
    }

    void InitItemList()
    {
        var scrollArea = settingItems.Parent!;
        scrollArea.Height = app.canvasManager.canvasRtf.Height + scrollArea.Y;
        _treasureBoxItem.Active = !AppConst.IsTraditional;
        _detectionItem.Active = GlobalData.deviceDelays == 0;
        if (GlobalData.deviceDelays != 0)
            StoredSettings.SetInt("deviceDelays", GlobalData.deviceDelays);
        SetDetectionText();
        SetPushState();
    }

    void InitAudio()
    {
        musicToggle.OnValueChanged.Add(MusicToggle);
        sfxToggle.OnValueChanged.Add(SFXToggle);
        musicToggle.IsOn = !app.audioManager.MusicMute;
        sfxToggle.IsOn = !app.audioManager.SFXMute;
    }

    void CopyVeskId()
    {
        veskIDBtn.Node.Require<Text>("Text").Value = StrRes.GetText("300926");
        PlatformCommunication.GetInstance().Copy2ClipBoard(Me.veskId);
    }

    // The system's question is no panel, so its end doesn't resume this one.
    IEnumerator ChangeNotifications()
    {
        AndroidAgent.NavigateToSystemSettings();
        while (Stage.Live<SystemQuestion>() is not null)
            yield return null;
        SetPushState();
    }
}
