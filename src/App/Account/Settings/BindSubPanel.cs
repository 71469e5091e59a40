namespace Vesk.App.Account;

/// <summary>The pop-up that holds the bind board and then says what came of it.</summary>
public sealed class BindSubPanel : VeskElement
{
    static readonly Dictionary<string, (string Bound, string Taken)> Outcomes = new()
    {
        [VeskPlatform.phone] = ("000223", "000224"),
        [VeskPlatform.wechat] = ("000225", "000226"),
        [VeskPlatform.qq] = ("000227", "000228"),
        [VeskPlatform.facebook] = ("000229", "000230"),
        [VeskPlatform.google] = ("000231", "000232"),
    };

    public SettingPanel SettingsPanel { get; set; } = null!;

    Node _group => Node["_group"];

    public void SetCancelationAccountButtonListener(SettingPanel settingsPanel) =>
        _group.Require<Button>("_bindBoard/CancelationAccountButton").OnClick.SafeAddListener(() =>
        {
            settingsPanel.OpenCancelationAccountPanel();
            Hide();
        });

    public void onBindSuccess(BindSuccessMsg message) => popUpBindResultDialog(message.platform, false);

    public void onBindOtherError(BindOtherErrorMsg message) => popUpBindResultDialog(message.platform, true);

    public void onSelfRebindError(SelfRebindErrorMsg message) => Hide();

    /// <param name="errCode">The account belongs to another user.</param>
    public void popUpBindResultDialog(string platform, bool errCode)
    {
        SmsNotice.Dismiss();
        var page = _group.ActiveOnly("_bindResult")!;
        page.Require<Text>("_info").Value = StrRes.GetText(errCode ? Outcomes[platform].Taken : Outcomes[platform].Bound);
        page["_success"].Active = !errCode;
        page["_noSuccess"].Active = errCode;
        page[errCode ? "_noSuccess/_icons" : "_success/_icons"].ActiveOnly(platform);
    }

    protected override void OnCreate()
    {
        Node.Require<Button>("_close").OnClick.Add(Hide);
        Node.Require<Button>("_bindResult/Done").OnClick.Add(Hide);
        _group.Active = true;
        _group.Require<BindBoard>("_bindBoard").Init(Node);
        Listen<BindSuccessMsg>(onBindSuccess);
        Listen<BindOtherErrorMsg>(onBindOtherError);
        Listen<SelfRebindErrorMsg>(onSelfRebindError);
    }

    protected override void OnEnable()
    {
        var board = _group.ActiveOnly("_bindBoard")!;
        board.Require<InputField>("InputPhoneNum").Text = board.Require<InputField>("InputSMSCode").Text = "";
        SetCancelationAccountButtonListener(SettingsPanel);
    }

    void Hide() => Node.Active = false;
}
