/*
 * Shows the learner's name and lets them change it. FindHeader looks up the parts and connects
 * them; the button swaps the name for an input field, and the end of the input leads to
 * ChangeNameInputComplete, which swaps back and sends a request if the name is new. The user
 * object changes only when the server has agreed, and ShowName then draws the page from it.
 */
namespace Vesk.App.Social;

// Who the learner is: name, grade and level.
public sealed partial class ProfilePanel
{
    const string NotRenamedText = "301412";
    const float ButtonGap = 56;

    Button btn_changeName = null!;
    InputField input_changeName = null!;
    Text txt_userName = null!;
    Text txt_userLevel = null!;
    Text courseGradeText = null!;

    public void OnChangeNameButtonClick()
    {
        SetEditable(true);
        input_changeName.Text = "";
        input_changeName.Focus();
    }

    public void ChangeNameInputComplete(string str)
    {
        // Comes first, so the field closes even when the input is empty or unchanged and nothing
        // is sent.
        ShowName();
        var name = str.Trim();
        if (Http_Field.IsNullOrEmpty(name) || name == Me?.NickName)
            return;
        TallyoSender.Send_Click("账户-修改名称");
        TallyoSender.Send_Click(TallyoEventID.Profile, "修改名称");
        new LogRequest("clickAccountPanelActionButton").set("action", "editNickname").send();
        var request = new Http_updateNicknameById { userId = ServerInterface.getUserId(), nickname = name };
        request.SetHttpErrorHandle(OnChangeNameFail);
        request.Send(OnChangeNameSuccess);
    }

    void FindHeader()
    {
        var header = Node["UserData"];
        btn_changeName = header.Require<Button>("_ChangeNameButton");
        input_changeName = header.Require<InputField>("_ChangeNameInput");
        txt_userName = header.Require<Text>("_UserNameText");
        txt_userLevel = header.Require<Text>("_LevelText");
        courseGradeText = header.Require<Text>("_CourseGradeText");
        btn_changeName.OnClick.Add(OnChangeNameButtonClick);
        // An emptied field counts as no name, so an end of editing after the cancel sends no
        // request.
        input_changeName.OnCancel.Add(() => input_changeName.Text = "");
        input_changeName.OnEndEdit.Add(ChangeNameInputComplete);
    }

    void UpdateCouraeGradeText() => courseGradeText.Value = RankItem.GradeName(GlobalData.CurrentCourseGrade.ToString());

    void SetEditable(bool isEditable)
    {
        btn_changeName.Node.Active = txt_userName.Node.Active = !isEditable;
        input_changeName.Node.Active = isEditable;
    }

    void ShowName()
    {
        SetEditable(false);
        ShowRenamesLeft();
        txt_userName.Value = Me?.NickName ?? "";
        // The button follows the visible end of the name. With the text at 100, a preferred width
        // of 500 and a node 300 wide, it stands at 100 + 300 + 56 = 456.
        btn_changeName.Node.X = txt_userName.Node.X + Math.Min(txt_userName.PreferredWidth, txt_userName.Node.Width) + ButtonGap;
    }

    /// <summary>
    /// Without a user no change counts as used, and the full daily number is shown.
    /// </summary>
    void ShowRenamesLeft() => ((Text)input_changeName.Placeholder!).Value =
        StrRes.Format("300141", VeskUser.NicknameChangesPerDay - (Me?.NicknameUpdatedTimesToday ?? 0));

    void OnChangeNameSuccess(Json_updateNicknameById data)
    {
        if (Me is { } me)
        {
            // Counted here as well, so that ShowName below shows one change less without loading
            // the profile again.
            me.NicknameUpdatedTimesToday++;
            me.NickName = me.EncodeNickName = data.nickname;
            SocialAccount.RememberName(me.socialAccounts, data.nickname);
        }
        if (IsDestroyed)
            return;
        ShowName();
        RenewFigures();
    }

    void OnChangeNameFail(string message) => MessageBox.Tell(NotRenamedText);
}
