namespace Vesk.App.Account;

/// <summary>
/// The pages that the settings lay over their list: about the app, its documents, and a shade behind small pages.
/// </summary>
public sealed class SettingsPages : VeskElement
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
        SettingPanel.ReportClick("aboutUs", "设置-关于我们");
        ShowPopUp(aboutGo);
    }

    public void DisableBounced()
    {
        Node.Require<ExchangeForm>().Clear();
        bouncedGo.Active = false;
        bouncedGo.HideAllChildren();
    }

    public void OnClickPrivacyPolicyBtn()
    {
        var funnels = TallyoInfo.GetInstance();
        funnels.AddTallyoInfo(TallyoKey.PrivacyClick, SettingPanel.FunnelEntry, "点击事件", "点击隐私政策按钮");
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

    /// <summary>Shows one of the small pages, on the shade.</summary>
    public void ShowPopUp(Node page)
    {
        bouncedGo.ActiveOnly(page.Name);
        bouncedGo.Active = true;
    }

    protected override void OnCreate()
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

    void ShowDocument(Node page)
    {
        bouncedGo.Active = false;
        page.Active = true;
    }
}
