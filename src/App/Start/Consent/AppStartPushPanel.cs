using System.Collections;

namespace Vesk.App.Start;

/// <summary>
/// Asks for consent to the user agreement and the privacy policy. The start script shows it until that is given.
/// </summary>
[Scriptable]
public sealed class AppStartPushPanel : Panel
{
    public const string ConsentKey = "TXYYB";

    const float LeavingTime = 0.3f;

    static readonly Vector2 TopOfPage = new(0, 59);

    PhoneSystem myPhoneSystem;

    public static AppStartPushPanel? instance => Stage.Current.Live<AppStartPushPanel>();

    Node FullText => Node["privacyPolicy"];
    Node Content => FullText["BgImage/ViewImport/content"];

    /// <param name="action">Runs after the learner has accepted.</param>
    public void Init(PhoneSystem phoneSystem, Action? action)
    {
        myPhoneSystem = phoneSystem;
        SetChildActive(true);
        Node.Require<Button>("ok").OnClick.SafeAddListener(() => StartRoutine(OkClickPhoneAndStorageCor(action)));
    }

    public void SetChildActive(bool b)
    {
        Node["ok"].Active = Node["NotToUse"].Active = b;
        Node["iosBG"].Active = b && myPhoneSystem == PhoneSystem.IOS;
        Node["androidBG"].Active = b && myPhoneSystem != PhoneSystem.IOS;
    }

    public void OpenUserAgreement() => OpenPage(Content["UserAgreement"], "990071");

    public void OpenPrivacyPolicy()
    {
        var mainland = Content["PrivacyPolicyCN"];
        var elsewhere = Content["PrivacyPolicyTW"];
        mainland.Active = elsewhere.Active = false;
        OpenPage(AppConst.IsRegion_CN ? mainland : elsewhere, "990072");
    }

    public void CloseButton()
    {
        FullText.Active = false;
        Content.HideAllChildren();
    }

    public void NotToUseButtonOnClick()
    {
        AppLog.Info("退出app");
        Stage.Quit();
    }

    public IEnumerator OkClickPhoneAndStorageCor(Action? action)
    {
        SetChildActive(false);
        StoredSettings.SetString(ConsentKey, "Finish");
        LoginPanel.GetInstance()?.AcceptUserTerms();
        yield return Wait.Seconds(LeavingTime);
        action?.Invoke();
    }

    public override void OnOpen()
    {
    }

    public override void OnClose()
    {
    }

    protected override void OnCreate()
    {
        Node.Require<Button>("NotToUse").OnClick.Add(NotToUseButtonOnClick);
        Node.Require<Button>("androidBG/contentText/UserBtn").OnClick.Add(OpenUserAgreement);
        Node.Require<Button>("androidBG/contentText/PrivacyBtn").OnClick.Add(OpenPrivacyPolicy);
        Node.Require<Button>("iosBG/contentText/PrivacyBtn").OnClick.Add(OpenPrivacyPolicy);
        FullText.Require<Button>("CloseButton").OnClick.Add(CloseButton);
    }

    void OpenPage(Node page, string titleId)
    {
        FullText.Require<Text>("Title").Value = StrRes.GetText(titleId);
        FullText.Active = page.Active = true;
        var texts = page.GetAllBelow<Text>();
        foreach (var text in texts)
            text.Node.Height = text.PreferredHeight;
        Content.Height = texts.Sum(text => text.Node.Height - text.Node.Y);
        Content.AnchoredPosition = TopOfPage;
    }
}
