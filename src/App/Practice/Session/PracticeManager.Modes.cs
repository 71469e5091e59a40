/*
 * Switches the panel between performance and practice and handles the settings bar. SetModelType
 * is the way in: it sets the mode, shows its views and colours, lets EnterPerformance or
 * EnterPractice set up sound and speed, and then resets the loop and refreshes what depends on the
 * mode. The learner's switches are saved in SongSettings and passed to the engine. A performance
 * sets the engine directly, so the saved choices are still there when practice returns.
 */
namespace Vesk.App.Practice;

// What the two modes show, and the switches of the settings bar.
public sealed partial class PracticeManager
{
    const float DropDownHiddenY = 119.3f;
    const float DropDownSeconds = 0.35f;
    const float space = 17;

    /// <summary>
    /// Paths below Node, shown in a performance and hidden otherwise; PracticeViews is the reverse.
    /// The spelling has to match the nodes, and a missing entry would leave its view as the other
    /// mode had it.
    /// </summary>
    static readonly string[] PerformanceViews =
    [
        "_performEffects", "_PerformProccessSlider", "Left/Perform_SongName", "Right/_Perfrom_hand", "Right/_noteNameToggle",
        "Right/favoritePerformToggle",
    ];

    static readonly string[] PracticeViews =
    [
        "_practiceModelBg", "Left/Practice_SongName", "Right/dropDown/bg", "Right/favoritePracticeToggle",
        "_ChordChart",
        "_PracticeProccessSlider",
    ];

    public ModelType ModelType { get; private set; } = ModelType.None;

    public void SetModelType(ModelType mode)
    {
        // Has to come before the assignment, while ModelType still names the mode that is being
        // left.
        if (mode != ModelType)
            practicePanel.SendActiveTime();
        ModelType = mode;
        // Every mode other than Performance, None included, is set up as practice here.
        var isPerformance = mode == ModelType.Performance;
        ShowModeViews(isPerformance);
        ShowModeColors(isPerformance);
        countDownToggle.IsOn = isCountDown = SongSettings.CountDown.IsOn;
        if (isPerformance)
            EnterPerformance();
        else
            EnterPractice();

        // Opens the loop to the whole song. At position 0 the half measure of lead-in would fall
        // below zero, so the start is held at 0.
        SetStartTimeForPracticeModel(0);
        SetEndTimeForPracticeModel(1);
        tablatureVC.InitPracticeScoreRtf(isPerformance);
        tablatureVC.SetPracticeBGImageByLossScore(false);
        playToggle.OnSwitchModel(isPerformance);
        practicePanel.onChangeMode(isPerformance);
        lyricManager.SetLyricModel(mode);
        ChangeTeachVideoButtonState(mode);
        if (!isPerformance)
            CheckPracticeModeGuide();
        UpdateFavoritesState();
        CheckGiftBagShow();
        AdaptiveRightRectChild();
    }

    /// <summary>Slides the settings bar in or out.</summary>
    public void SetSpecialToggleActive(bool show)
    {
        if (!isScreenRecording)
            dropDownBG.TweenY(show ? 0 : DropDownHiddenY, DropDownSeconds);
    }

    /// <summary>Packs the keys that are shown against the right edge.</summary>
    public void AdaptiveRightRectChild()
    {
        // Hidden keys take no room. Shown keys of widths 60 and 40 get X = 0 and X = -77, the
        // second being moved by 60 plus the space of 17.
        var currPosX = 0f;
        foreach (var key in needAdaptiveRightRectChilds.Where(key => key.ActiveInHierarchy))
        {
            key.X = -currPosX;
            currPosX += key.Width + space;
        }
    }

    public void AccompanyOnValueChanged(bool isOn)
    {
        SongSettings.Accompaniment.IsOn = isOn;
        SelectAccompanyPlayOrPause(isOn);
    }

    public void MetronomeOnValueChanged(bool isOn)
    {
        SongSettings.Metronome.IsOn = isOn;
        SelectMetronomePlayOrPause(isOn);
    }

    public void OnValueChangeCountDown(bool isOn)
    {
        SongSettings.CountDown.IsOn = isCountDown = isOn;
        // Only switching off while the count-down is on screen needs more work; otherwise the new
        // value simply counts for the next play.
        if (isOn || !IsCountDownShown)
            return;

        // Without a new decision the song would wait for a count-down that never ends.
        ResetCountDown();
        EnterCountDown();
    }

    /// <summary>
    /// Changes the engine but not the saved setting, which is why EnterPerformance can call it
    /// without losing the learner's choice.
    /// </summary>
    public void SelectAccompanyPlayOrPause(bool on) => PeluAU.OpenAccompaniment(on);

    public void SelectMetronomePlayOrPause(bool on) => PeluAU.OpenMetronome(on);

    public void OnClickNoteNameToggle()
    {
        // Switched first, because ShowNoteNameMarks reads the new value back from the tablature.
        tablatureVC.SetIsShowNoteName();
        ShowNoteNameMarks();
    }

    void ShowNoteNameMarks()
    {
        var isOn = tablatureVC.isShowNoteName;
        // The second child of each switch is its "on" mark, so the order of the children matters.
        // Both switches, in the corner and in the bar, are set together to stay in step.
        noteNameGO.Children[1].Active = noteNameRTF.Children[1].Active = isOn;
        noteNameRTF.Require<Text>("Caption").Value = StrRes.GetText(isOn ? "301102" : "301101");
    }

    void ShowModeViews(bool isPerformance)
    {
        foreach (var name in PerformanceViews)
            Node[name].Active = isPerformance;
        foreach (var name in PracticeViews)
            Node[name].Active = !isPerformance;
        guideBtn.Active = isPerformance && IsFirstSong;
        OfferRecording();
        (countDownCanvas.OverrideSorting, countDownCanvas.SortingOrder) = (!isPerformance, 1);
        // A slide still under way would go on moving the bar after its position is set, so it is
        // ended first.
        dropDownBG.KillTweens();
        dropDownBG.Y = DropDownHiddenY;
        HidePlectrumHint();
    }

    void ShowModeColors(bool isPerformance)
    {
        var palette = PracticePalette.Current;
        var ground = isPerformance ? palette.Performance : palette.Practice;
        Node.Require<Image>().Color = ground;
        tablatureVC.Node.Require<Image>("_bg").Color = ground;
        foreach (var stripe in Node["_practiceModelBg"].GetAllBelow<Image>())
            stripe.Color = palette.PracticeHeader;
        foreach (var key in Node.GetAllBelow<ModeKey>())
            key.Dress(isPerformance ? palette.StageKey : PracticePalette.PracticeKey);
    }

    /// <summary>
    /// A performance runs at speed 1 with accompaniment and without metronome, whatever the learner
    /// has chosen for practice.
    /// </summary>
    void EnterPerformance()
    {
        SetPerformanceName();
        chordC.Clear();
        videoInstructionBtn.TimeHide();
        AdjustSpeed(1);
        SelectAccompanyPlayOrPause(true);
        SelectMetronomePlayOrPause(false);
        if (Score is { hasPlectrum: true })
            PlayPlectrumAni();
    }

    void EnterPractice()
    {
        SetPracticeName();
        practiceProccessSliderC.OnPracticeModel();
        // The value assigned to the switch is also the one passed to the engine, so what is shown
        // and what is heard both start from the saved setting.
        SelectAccompanyPlayOrPause(accompanyToggle.IsOn = SongSettings.Accompaniment.IsOn);
        SelectMetronomePlayOrPause(metronomeToggle.IsOn = SongSettings.Metronome.IsOn);
        // Ends a recording left over from a performance; if none is running, this does nothing.
        EndMicrophoneRecording();
    }
}
