namespace Vesk.App.Account;

// The page about the app, and the documents that it leads to.
public sealed partial class SettingPanel
{
    static readonly Vector2 LonePolicyPosition = new(0, -148.38f);

    /// <summary>Holds the pop-up pages, of which one is shown at a time.</summary>
    public Node bouncedGo = null!;

    public Node aboutGo = null!;
    public Node userTermsGo = null!;
    public Node userTermsEnglishGo = null!;
    public Node userManualGo = null!;
    public Node userSDKGo = null!;
    public Node userListGo = null!;
    public Button privacyPolicyButton = null!;
    public Button userAgreementButton = null!;
    public Button sdkButton = null!;
    public Button userButton = null!;

    Node PrivacyPolicy => AppConst.IsRegion_CN ? userTermsGo : userTermsEnglishGo;

    public void About()
    {
        ReportClick("aboutUs", "设置-关于我们");
        ShowPopUp(aboutGo);
    }

    public void DisableBounced()
    {
        ClearExchangeForm();
        bouncedGo.Active = false;
        bouncedGo.HideAllChildren();
    }

    public void OnClickPrivacyPolicyBtn()
    {
        var funnels = TallyoInfo.GetInstance();
        funnels.AddTallyoInfo(TallyoKey.PrivacyClick, FunnelEntry, "点击事件", "点击隐私政策按钮");
        funnels.SendTallyo(TallyoKey.PrivacyClick);
        ShowDocument(PrivacyPolicy);
    }

    public void OnClickUserAgreementBtn() => ShowDocument(userManualGo);
    public void OnClickSDKBtn() => ShowDocument(userSDKGo);
    public void OnClickUserBtn() => ShowDocument(userListGo);

    public void ClosePrivacyPolicy() => PrivacyPolicy.Active = false;
    public void CloseUserAgreement() => userManualGo.Active = false;
    public void CloseSDK() => userSDKGo.Active = false;
    public void CloseUserList() => userListGo.Active = false;

    void InitDocuments()
    {
        privacyPolicyButton.OnClick.Add(OnClickPrivacyPolicyBtn);
        userAgreementButton.OnClick.Add(OnClickUserAgreementBtn);
        sdkButton.OnClick.Add(OnClickSDKBtn);
        userButton.OnClick.Add(OnClickUserBtn);
        InitButtonPosition();
    }

    void InitButtonPosition()
    {
        userAgreementButton.Node.Active = sdkButton.Node.Active = userButton.Node.Active = !AppConst.IsGoogle;
        if (AppConst.IsGoogle)
            privacyPolicyButton.Node.AnchoredPosition = LonePolicyPosition;
    }

    void ShowPopUp(Node page)
    {
        bouncedGo.ActiveOnly(page.Name);
        bouncedGo.Active = true;
    }

    void ShowDocument(Node page)
    {
        bouncedGo.Active = false;
        page.Active = true;
    }
}
