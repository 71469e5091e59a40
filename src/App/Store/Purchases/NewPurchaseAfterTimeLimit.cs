using System.Globalization;
using Vesk.Protocol;

namespace Vesk.App.Store;

/// <summary>
/// The offer to win the price of a course back: what it asks for, and whether the learner has taken it up. Asks the server
/// whenever it is shown.
/// </summary>
public sealed class NewPurchaseAfterTimeLimit : Component
{
    const string TooLateText = "401716";

    enum ApplyType { StartBefore, Confirming, Revocation, Started, Over, Learnt }

    /// <summary>"Primary" or "Intermediate".</summary>
    public string degree = "Primary";

    static NewPurchaseAfterPanel Purchases => NewPurchaseAfterPanel.Instance!;

    string Grade => StrRes.GetText(degree == "Primary" ? "302502" : "302503");

    protected override void OnEnable()
    {
        ShowRules();
        Node["Offer"].Active = false;
        new Http_studyPlanGetStartInfo { userId = ServerInterface.getUserId(), studyPlanDegree = degree }
            .Send(CheckTimeLimitStart);
    }

    void ShowRules()
    {
        var rules = Purchases.Catalogue.scholarshipPromotion.TermsOf(Enum.Parse<GiftCourseType>(degree));
        if (rules is null)
            return;
        Node.Require<Text>("totalDaysText").Value = StrRes.Format("302647", rules.finishWithinDays);
        Node.Require<Text>("studyLongDetailText").Value = StrRes.Format("400711", rules.totalPracticeHours);
        Node.Require<Text>("studyProgressDetailText").Value = StrRes.Format("400709", rules.shareDays);
        Node.Require<Text>("studyGradeDetailText").Value = StrRes.GetText(GlobalData.IsMusicality ? "400728" : "400707");
    }

    void CheckTimeLimitStart(Json_startInfo info)
    {
        if (IsDestroyed)
            return;
        Node["Offer"].Active = true;
        SelectShowTip(info, !info.canDisplayStartBtn ? ApplyType.Learnt
            : !info.isStarted ? ApplyType.StartBefore
            : Stage.Clock.Now.Date > EndOf(info) ? ApplyType.Over
            : info.canRecall ? ApplyType.Revocation
            : ApplyType.Started);
    }

    void SelectShowTip(Json_startInfo info, ApplyType state)
    {
        var isMusicality = GlobalData.IsMusicality;
        var applies = PurchasesVisit.Current.AppliesForOffer;
        var (title, detail) = state switch
        {
            ApplyType.StartBefore when isMusicality => (StrRes.GetText(applies ? "401743" : "401711"), StrRes.GetText("401712")),
            ApplyType.StartBefore => (
                applies ? StrRes.Format("401742", info.courseName, Grade) : StrRes.Format("401706", Grade),
                StrRes.Format("401707", info.courseName)),
            ApplyType.Confirming => (StrRes.GetText("997825"), StrRes.Format("401720", info.tuitionReturnPolicy.allowDays)),
            ApplyType.Revocation => (isMusicality ? StrRes.GetText("401713") : StrRes.Format("401709", info.courseName),
                Period(info)),
            ApplyType.Over => (StrRes.Format("401715", info.courseName), Period(info)),
            ApplyType.Learnt => (StrRes.Format("401718", info.courseName), ""),
            _ => (isMusicality ? StrRes.GetText("401714") : StrRes.Format("401710", info.courseName), Period(info)),
        };
        Node.Require<Text>("tipHint_text1").Value = title;
        Node.Require<Text>("tipHint_text2").Value = detail;
        Offer("startButton", state == ApplyType.StartBefore, () => SelectShowTip(info, ApplyType.Confirming));
        Offer("cancelButton", state == ApplyType.Confirming, () => SelectShowTip(info, ApplyType.StartBefore));
        Offer("confirmButton", state == ApplyType.Confirming, () =>
            new Http_StudyPlanStartOne { userId = ServerInterface.getUserId(), studyPlanDegree = degree }
                .Send(CheckTimeLimitStart));
        Offer("revocationButton", state == ApplyType.Revocation, Recall);
    }

    // The page may have been open for longer than there was time.
    void Recall()
    {
        var request = new Http_studyPlanRecallOne { userId = ServerInterface.getUserId(), studyPlanDegree = degree };
        request.SetHttpErrorHandle(reply =>
        {
            if (ServerInterface.CodeOf(reply) == ErrorCodes.AlreadyDone)
                MessageBox.Tell(TooLateText);
            else
                ServerInterface.DefaultOnError(reply);
            if (!IsDestroyed)
                OnEnable();
        });
        request.Send(CheckTimeLimitStart);
    }

    void Offer(string name, bool isOffered, Action action)
    {
        var button = Node.Require<Button>(name);
        button.Node.Active = isOffered;
        button.OnClick.SafeAddListener(action);
    }

    static string Period(Json_startInfo info) =>
        $"{StrRes.Format("401736", InWords(StartOf(info)), InWords(EndOf(info)))}\n{StrRes.GetText("995549")}";

    static DateTime EndOf(Json_startInfo info) => StartOf(info).AddDays(info.tuitionReturnPolicy.allowDays).Date;

    internal static DateTime StartOf(Json_startInfo info) => DateTime.UnixEpoch.AddMilliseconds(info.started).ToLocalTime();

    internal static string InWords(DateTime day) => day.ToString(StrRes.GetText("400715"), CultureInfo.InvariantCulture);
}
