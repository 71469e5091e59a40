using Vesk.App.Guidance;
using Vesk.Protocol;

namespace Vesk.App.Tuner;

/// <summary>The tuner as a page of the stack: its first visit, its logs and the way back.</summary>
public sealed class TunerPanel : Panel
{
    internal const string DurationLog = "tunerPageDuration";
    internal const string GuidedSource = "调音导航";
    internal const string SkipStep = "点击”跳过调音，去弹奏“";
    const string PageName = "调音界面";
    const string PlainSource = "调音普通";

    string logId = Fields.NullText;

    /// <summary>The page was opened by the introduction of the first run; holds until it closes.</summary>
    public static bool needProgressGuide
    {
        get => Stage.Current.Shared<Visit>().FromIntroduction;
        set => Stage.Current.Shared<Visit>().FromIntroduction = value;
    }

    TunerManager tunerManager => Node.Require<TunerManager>();

    public override void OnOpen()
    {
        TeacherHelp.BeginFunnels(PlainSource);
        Tallyo.PageBegin(PageName);
        new LogRequest(DurationLog).set("logId", Fields.NullText).set("flag", Fields.NullText)
            .setOnResponse(reply => logId = reply["payload"]["logId"].Text)
            .send();
        TallyoSender.Send_Click(DurationLog);

        var isGuidePending = GuideManager.GetTuner();
        TeacherHelp.NoteEntry(isGuidePending ? GuidedSource : PlainSource);
        if (isGuidePending)
            BeginFirstTuning();
    }

    public override void OnClose()
    {
        tunerManager.EndTuner();
        Tallyo.PageEnd(PageName);
        needProgressGuide = false;
        if (logId == "")
            return;
        var flag = tunerManager.TunedSixStrings ? "true" : "false";
        new LogRequest(DurationLog).set("logId", logId).set("flag", flag).send();
        TallyoSender.Send_Click($"{DurationLog}-{logId}-{flag}");
    }

    public void OnBackButtonClick()
    {
        var canvas = app.canvasManager;
        tunerManager.EndGuides();
        if (canvas.Contains(VeskPanel.SongBookIndexPanel))
            canvas.SwitchPanel(VeskPanel.PracticePanel);
        else if (canvas.Contains(VeskPanel.SettingPanel))
            PopMe();
        else
            canvas.SwitchToLastSwitchedPanel();
    }

    void BeginFirstTuning()
    {
        tunerManager.ShowSwitchToggle(false);
        tunerManager.hintRTF.Active = false;
        if (needProgressGuide)
        {
            Node["BackButton"].Active = false;
            Node["SkipTuner"].Active = true;
            Node["ShowTeacher"].AnchoredPosition = new(-136.6f, -107.8f);
            Node["ShowNavigation"].AnchoredPosition = new(-277.1f, -107.8f);
        }
        tunerManager.StartWalkThrough(record: true);
        LogSender.Send_Navigation("TunerPanelFirstOpen");
    }

    void SkipTuning()
    {
        GuideManager.SetTunerNewMovie();
        OnBackButtonClick();
        TallyoSender.Send_Click(TallyoEventID.Tuner, "点击「跳过调音」");
        Funnels.Begin(TallyoKey.Guide, SkipStep);
        Funnels.Send(TallyoKey.Guide, SkipStep);
    }

    sealed class Visit
    {
        public bool FromIntroduction;
    }
}
