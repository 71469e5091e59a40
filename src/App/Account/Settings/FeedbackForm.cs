namespace Vesk.App.Account;

/// <summary>Sends what the learner reports, and also that the assistant's id was copied again and again.</summary>
public sealed class FeedbackForm : VeskElement
{
    const string NotSentText = "997501";
    const int FirstKindNeedingContact = 4;
    const int CopiesUntilReport = 5;
    const float DisabledAlpha = 0.15f;

    static readonly string[] _strListKeys = ["000201", "000202", "000203", "000204", "000205", "000206"];

    public Node CommitSucceedBack = null!;
    public Button commitButton = null!;
    public InputField describeText = null!;
    public InputField contactText = null!;

    List<Toggle> problemToggles = [];
    string describe = "";
    string contact = "";
    int copyNum;

    Node problemFeedback => Node["_ProblemFeedback"];
    Text commitSucceedBackTipsText => CommitSucceedBack.Require<Text>("Tips/Text (1)");
    bool isChoiceProblem => problemToggles.Exists(kind => kind.IsOn);

    /// <summary>The first chosen kind decides.</summary>
    bool NeedsContact => problemToggles.FindIndex(kind => kind.IsOn) >= FirstKindNeedingContact;

    public void copyWXId()
    {
        SettingPanel.ReportClick("askForHelp", "设置-复制微信ID");
        if (++copyNum >= CopiesUntilReport)
            NewReport("已复制老师微信号五次", test: 1).Send(_ => copyNum = 0);
    }

    public void ProblemEvaluate()
    {
        SettingPanel.ReportClick("feedback", "设置-反馈");
        problemFeedback.Active = true;
    }

    public void ProblemBackButton()
    {
        ResetInputUI();
        problemFeedback.Active = false;
    }

    public void OnDescribeEndEdit() => describe = describeText.Text;

    public void OnContactEndEdit() => contact = contactText.Text;

    public void OnToggleValueChagne()
    {
        var field = contactText.Node.Parent!;
        field.Require<Text>("ContactLable").Value = StrRes.GetText("000210") + (NeedsContact ? StrRes.GetText("000212") : "");
        field.Require<Contact>().SetIsRequired(NeedsContact);
        SetRequired(contactText.Text);
    }

    public void SetRequired(string text)
    {
        commitButton.Interactable = isChoiceProblem && !(NeedsContact && string.IsNullOrWhiteSpace(text));
        commitButton.Node.Require<CanvasGroup>().Alpha = commitButton.Interactable ? 1 : DisabledAlpha;
    }

    public void CommitButton()
    {
        // A field that wasn't touched this time must not send what an earlier report said.
        OnDescribeEndEdit();
        OnContactEndEdit();
        var kinds = _strListKeys.Where((_, index) => problemToggles[index].IsOn).Select(StrRes.GetText);
        var report = NewReport(string.Join(',', kinds), test: 0);

        // The log server's requests neither cover the screen nor show their failures by themselves.
        RequestSplash.Show(report.URL);
        report.SetOnNetError(() => Finish(ShowFeedbackFailure));
        report.SetHttpErrorHandle(_ => Finish(ShowFeedbackFailure));
        report.Send(_ => Finish(UploadProblemCallback));

        void Finish(Action outcome)
        {
            RequestSplash.Hide(report.URL);
            if (!IsDestroyed)
                outcome();
        }
    }

    public void UploadProblemCallback()
    {
        ProblemBackButton();
        CommitSucceedBack.Active = true;
    }

    public void ConfirmSucceedButton() => CommitSucceedBack.Active = problemFeedback.Active = false;

    public void ResetInputUI()
    {
        problemToggles.ForEach(kind => kind.IsOn = false);
        describeText.Text = contactText.Text = "";
    }

    protected override void OnCreate()
    {
        problemFeedback.Active = false;
        var kinds = problemFeedback["_offset/_ProblemList"].CopyFirstChild(_strListKeys.Length);
        foreach (var (kind, textId) in kinds.Zip(_strListKeys))
            kind.Require<Text>("Label").Value = StrRes.GetText(textId);
        problemToggles = [.. kinds.Select(kind => kind.Require<Toggle>())];
        commitSucceedBackTipsText.Value = StrRes.Format("300921", app.userManager.me!.wechat);
        OnToggleValueChagne();
    }

    static void ShowFeedbackFailure() => MessageBox.Tell(NotSentText);

    Http_UploadProblem NewReport(string issues, int test) =>
        new() { userId = ServerInterface.getUserId(), issues = issues, description = describe, contact = contact, test = test };
}
