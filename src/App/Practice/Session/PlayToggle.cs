/*
 * Drives play, pause, replay, mode change and the ways out to the tuner and the tablature. A tap
 * and SetValue both change the toggle, whose new value OnValueChange turns into Play or Pause on
 * the practice manager, along with the menu and the guides. Replay and mode change meet in
 * replay(), which goes back to the start and keeps the count of practice runs. The ways out keep
 * the learner's place before they change panels.
 */
using Vesk.App.Guidance;
using Vesk.App.Tuner;
using Vesk.Hearing;
using static Vesk.App.Practice.SongLogs;

namespace Vesk.App.Practice;

/// <summary>The play button of the practice panel, with the menu that stands beside it while the song is paused.</summary>
public sealed partial class PlayToggle : VeskElement
{
    const float OpenTabDelay = 0.02f;
    const int PracticeSortingOrder = 2;

    public PracticeManager practiceManager = null!;
    public Toggle toggle = null!;
    public CanvasGroup canvasGroup = null!;
    public CanvasGroup menu = null!;
    public Image playImage = null!;
    public Image modelImage = null!;
    public Text modelText = null!;
    public Sprite? practiceModelSprite;
    public Sprite? performanceModelSprite;

    /// <summary>How often the Practice mode was started since the last performance.</summary>
    int practiceCount = 1;

    public bool IsOn => toggle.IsOn;

    bool IsPractising => practiceManager.ModelType == ModelType.Practice;

    public static PlayToggle? GetInstance() => Stage.Current.Live<PlayToggle>();

    /// <summary>Plays or pauses just as a tap does, unless that is how it stands.</summary>
    public void SetValue(bool toggleValue) => toggle.IsOn = toggleValue;

    /// <summary>
    /// A guide that begins pauses the song, and one that ends plays it.
    /// </summary>
    public void OnGuideShow(bool IsStart) => SetValue(!IsStart);

    /// <summary>
    /// True shows the menu and false hides it, whatever the name suggests.
    /// </summary>
    public void HideMenuGo(bool isShow) => menu.Node.Active = isShow;

    public void OnValueChange(bool isOn)
    {
        // Changes of the toggle before the manager is initialised have no effect on the song.
        if (!practiceManager.isInit)
            return;
        _ = new ToggleValueChangeMessage(isOn);
        // FailAnim fades the menu, so full alpha is set again before it is shown.
        menu.Alpha = 1;
        HideMenuGo(!isOn && !practiceManager.isScreenRecording);
        ShowTuning();
        if (isOn)
            Play();
        else
            Pause();
        practiceManager.Guides.OnToggled(isOn);
        playImage.Enabled = !isOn;
    }

    /// <summary>The mode button offers the other mode.</summary>
    public void OnSwitchModel(bool isPerformance)
    {
        modelImage.Sprite = isPerformance ? practiceModelSprite : performanceModelSprite;
        modelImage.SetNativeSize();
        modelText.Value = StrRes.GetText(isPerformance ? "301103" : "301120");
        var canvas = Node.Require<Canvas>();
        // Only the Practice mode lifts the button out of the normal order. Its 2 lies above the
        // count-down's 1 and below the 3 that the gift panel gets.
        canvas.OverrideSorting = !isPerformance;
        canvas.SortingOrder = PracticeSortingOrder;
    }

    /// <summary>
    /// The learner's own replay: it adds the logs and, in a performance, resets the filming state,
    /// which a mode change through replay() does not do here.
    /// </summary>
    public void Again()
    {
        practiceManager.Logs.SendActionLog("replay");
        practiceManager.Logs.SendActionInfo("replay");
        replay();
        if (!IsPractising)
            practiceManager.Filming.ResetGameObjectState();
    }

    public void replay()
    {
        TallyoSender.Send_Click($"{ClickContext}-重来");
        // A performance sets the count to 0, so the first practice run after it makes 1 and the
        // next replay 2.
        practiceCount = IsPractising ? practiceCount + 1 : 0;
        // A guided run needs its note guide restarted too, and that seeks to the guide's own
        // starting point; other runs go to position 0.
        if (practiceManager.IsGuided)
            practiceManager.Guides.RestartNoteGuide();
        else
            practiceManager.SliderFinishedDragging(0);
        practiceManager.tablatureVC.ResetRollsCount();
    }

    public void OnClickTuner()
    {
        OnClickTunerButtonTallyoLog();
        TallyoSender.Send_Entry(TallyoEventID.Tuner, "歌曲页面进入");
        TallyoSender.Send_Click($"{ClickContext}-调音(从PracticePanel进入TunerPanel)");
        practiceManager.Logs.SendActionLog("tuner");
        practiceManager.Place.Keep();
        // Read before the guide is left and the panel changes, for use once the tuner is open.
        var isMistuned = PeluAU.Engine.Mistuning != Mistuning.None;
        practiceManager.Guides.LeaveForTuner();
        // With the song book index among the main views, the tuner is laid on top of the present
        // panel; otherwise it replaces it.
        if (app.canvasManager.mainViews.Find("SongBookIndexPanel") != null)
            app.canvasManager.PushPanel(VeskPanel.TunerPanel);
        else
            app.canvasManager.SwitchPanel(VeskPanel.TunerPanel);

        // Strings that are off by a tone or more would be taken for others, unless the tuner knows which one is meant.
        if (isMistuned && TunerManager.instance is { haveGuide1: false } tuner)
            tuner.StartWalkThrough(record: false);
    }

    public void OnClickReadTab()
    {
        SongReports.SendPageEnd(practiceManager.PageName);
        practiceManager.Logs.SendActionLog("readTab");
        practiceManager.Logs.SendActionInfo("readTab");
        practiceManager.Guides.Leave();
        practiceManager.Place.Keep();
        // The panel changes only after the delay, when the logs, the guide and the place have been
        // dealt with.
        After(OpenTabDelay, OpenTab);
    }

    public void OpenTab() => app.canvasManager.SwitchPanel(VeskPanel.TablaturePanel);

    /// <summary>Changes to the other mode and starts it from its beginning.</summary>
    public void OnClickModel()
    {
        // Taken once at the start, because SetModelType below changes what IsPractising returns.
        var toPerformance = IsPractising;
        var next = toPerformance ? ModelType.Performance : ModelType.Practice;
        SongReports.SendPageEnd(practiceManager.PageName);
        SongReports.SendPageBegin(PracticeManager.PageOf(next));
        if (!toPerformance)
            practiceManager.Guides.LeaveForPractice();
        TallyoSender.Send_Click($"{ClickContext}-{(toPerformance ? "表演模式" : "练习模式")}");
        practiceManager.SetModelType(next);
        practiceManager.Logs.SendActionLog(toPerformance ? "performanceMode" : "practiceMode");
        // The count must go out before replay() sets it to 0: after three practice runs, 3 is sent
        // and then cleared.
        if (toPerformance)
            SendPracticeTimes();
        replay();
    }

    /// <summary>
    /// Brings the button back even if SendScore had hidden it before the panel was disabled.
    /// </summary>
    protected override void OnEnable() => ShowButton(true);

    static void OnClickTunerButtonTallyoLog() => GuideFunnel.LeadToTuner("歌曲暂停条");

    void Play()
    {
        practiceManager.Logs.SendActionLog("play");

        // The analytics have always counted play under this name.
        practiceManager.Logs.SendActionInfo("pause");
        practiceManager.ToggleOn();
    }

    void Pause()
    {
        practiceManager.Logs.SendActionLog("pause", $"{practiceManager.ModelType}");
        TallyoSender.Send_Click($"{ClickContext}-暂停按钮");
        // A count-down left running would start play again at its end, so it is stopped before the
        // song is paused.
        practiceManager.CountDown.ResetCountDown();
        practiceManager.ToggleOff();
    }

    /// <summary>
    /// Null advice means that there is nothing to correct: the plain hint is then shown in place of
    /// the warning. The line about hearing nothing is left out when the guides only listen, as no
    /// sound is expected to be played then.
    /// </summary>
    void ShowTuning()
    {
        var advice = TuningAdvice.Choose("990754", "990755", "990757", "990758");
        var row = menu.Node["_Tuner"];
        row["Hint"].Active = advice is null;
        row["Mistuned"].Active = advice is not null;
        row.Require<Text>("Mistuned").Value = advice ?? "";
        menu.Node["HearsNothing"].Active = !practiceManager.Guides.OnlyListens && PeluAU.Engine.HearsNothing;
    }

    void ShowButton(bool isShown)
    {
        // Alpha alone would leave an unseen button that still takes taps, so all three change
        // together. The node stays active.
        canvasGroup.Alpha = isShown ? 1 : 0;
        canvasGroup.Interactable = isShown;
        canvasGroup.BlocksPointer = isShown;
    }
}
