using Vesk.App.Guidance;

namespace Vesk.App.Tuner;

// Help on the page: the two guides, the video and the teacher.
public sealed partial class TunerManager
{
    /// <summary>The walk through all strings is running.</summary>
    public bool haveGuide1;

    /// <summary>The hand that shows manual tuning is up.</summary>
    public bool haveGuide2;

    public TunerGuideHint guideHint => Node.Require<TunerGuideHint>("GuideHint");

    public Node showDemonstrationBtn => hintRTF["Background/ShowDemonstration"];

    public void GuideSetSwitch(bool b) => switchToggle.IsOn = b;

    public void ShowSwitchToggle(bool isShow) => switchToggle.Node.Active = isShow;

    public void SetNoteButton(bool b)
    {
        foreach (var note in guitarHead.notes)
            note.Node.Require<Button>().Interactable = b;
    }

    /// <summary>Tells the walk-through that its string is tuned.</summary>
    public void NavigationToGoForward()
    {
        if (haveGuide1)
            app.guideManager.LiveItem?.guideFlag = true;
    }

    public void OnPlayDemonstration()
    {
        GuideManager.MarkDone(NavigationProgressDefine.bubbleTuning);
        app.audioManager.PlaySFXOnClickFunItem();
        LogSender.Send_Navigation("TunerVideoFirstOpen");
        TallyoSender.Send_Click(TallyoEventID.Tuner, "点击「视频播放」");
        var mode = TunesGuitar ? "GuitarTunerVideo01" : "UkuleleTunerVideo01";
        TunerVideo.Request(this, mode, TunerVideo.Play);
    }

    public void OnClickShowTeacherButton()
    {
        TallyoSender.Send_Click(TallyoEventID.Tuner, "点击「老师」");
        GuideManager.SetTunerTeacher();
        TeacherHelp.Show(Node);
    }

    public void OnClickShowNavigation()
    {
        new LogRequest(TunerPanel.DurationLog).set("action", "tutorial").send();
        TallyoSender.Send_Click(TallyoEventID.Tuner, "点击「导航」");
        TeacherHelp.NoteEntry(TunerPanel.GuidedSource);
        if (haveGuide2)
            app.guideManager.LiveItem?.Tuner.SetHandActive(false);
        haveGuide2 = false;
        StartWalkThrough(record: false);
    }

    /// <param name="record">Finishing it counts as the learner's first tuning.</param>
    internal void StartWalkThrough(bool record)
    {
        haveGuide1 = true;
        app.guideManager.GuideItem.Tuner.TunerPanelGuide1(this, record);
    }

    internal void EndGuides()
    {
        if (haveGuide1 || haveGuide2)
            app.guideManager.LiveItem?.TerminationGuide();
        haveGuide1 = haveGuide2 = false;
    }

    // The walk through all strings would wait here for a note that the string isn't made for.
    void ShowLowG()
    {
        matchView.ShowLowG();
        ShowSwitchToggle(true);
    }

    void LeaveGuidesForAutomatic()
    {
        SetNoteButton(true);
        if (haveGuide1)
            LeaveWalkThrough();
        EndGuides();
    }

    void LeaveWalkThrough()
    {
        if (GuideManager.GetTuner())
            GuideManager.SetTuner();
        guideHint.HideEffect();
        TunerGuides.SwitchNoteActive(this, -1, true);
        hintRTF.Active = true;
    }

    void GuideManualTuning()
    {
        GuideFunnel.TunerManual.Send();
        if (haveGuide1 || !GuideManager.IsPending(NavigationProgressDefine.manuaTuning))
            return;
        app.guideManager.GuideItem.Tuner.TunerPanelGuideManual(this);
        haveGuide2 = true;
    }

    void FinishManualGuide()
    {
        if (haveGuide2)
            app.guideManager.LiveItem?.guideFlag = true;
        haveGuide2 = false;
    }
}
