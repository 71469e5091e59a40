/*
 * Runs the tuner's two guides as coroutines on Runner. TunerPanelGuide1 starts WalkThroughStrings,
 * which has TuneString select each string and wait until Runner.guideFlag is set, then ends the
 * tuner and lights the finish. LightFinish runs beside the rest of the walk, records the tuning
 * and, unless needProgressGuide holds, brings in the button that leads on. ShowManualTuning is
 * separate: it moves a hand until the same flag is set, so each wait clears the flag first.
 */
using System.Collections;
using Vesk.App.Tuner;

namespace Vesk.App.Guidance;

/// <summary>The tuner's guides: the walk through all strings with its finish, and the hand that shows manual tuning.</summary>
public sealed class TunerGuides : GuidePart
{
    const float HandTravel = 20;
    const double HandStroke = 0.15;
    const float FinishShade = 0.8f;

    /// <summary>What is said at each string, from the thickest on; without a style the one before holds.</summary>
    static readonly (string TextId, TextAnchor? Style)[] GuitarSteps =
    [
        ("301910", null), ("301911", TextAnchor.MiddleCenter), ("301912", null),
        ("301913", TextAnchor.UpperLeft), ("301914", TextAnchor.MiddleLeft), ("301915", TextAnchor.UpperLeft),
    ];

    /// <summary>
    /// The array's length sets the number of steps, and each step selects a note by index, so
    /// guitarHead.notes needs at least as many entries.
    /// </summary>
    static readonly (string TextId, TextAnchor? Style)[] UkuleleSteps =
        [("301921", null), ("301922", TextAnchor.MiddleCenter), ("301923", TextAnchor.UpperLeft), ("301924", null)];

    /// <summary>The finish stays lit without a button of its own; false when the tuning leads on to the first song.</summary>
    public bool needProgressGuide = true;

    public AudioClip? guitarTunedClip;
    public AudioClip? ukuleleTunedClip;
    public Node Ghand = null!;
    public Node Uhand = null!;
    public Node tunerFinish = null!;

    Node hand => TunerManager.TunesGuitar ? Ghand : Uhand;

    Button finishBtn => tunerFinish.Require<Button>("Button");

    /// <summary>Shows the names of the strings from that index on, or of all.</summary>
    public static void SwitchNoteActive(TunerManager tunerManager, int index, bool isOn)
    {
        // With isOn false and index 3 of six strings, 3, 4 and 5 show their names and 0 to 2 hide
        // them. With isOn true the index doesn't matter.
        foreach (var (k, note) in tunerManager.guitarHead.notes.Index())
            note.Node["0"].Active = isOn || k >= index;
    }

    /// <param name="record">The page has just opened. Whether the first song waits, it knows until it closes.</param>
    public void TunerPanelGuide1(TunerManager tunerManager, bool record)
    {
        TeacherHelp.BeginFunnels(TunerPanel.GuidedSource);
        // On a later call with record false and the panel's flag no longer set, the earlier answer
        // is kept; overwriting it would take away the finish button.
        if (record || TunerPanel.needProgressGuide)
            needProgressGuide = !TunerPanel.needProgressGuide;
        // Two walks at once would both react to the same guideFlag.
        Runner.StopAllRoutines();
        tunerManager.ShowSwitchToggle(false);
        Runner.StartRoutine(WalkThroughStrings(tunerManager));
    }

    public void TunerFinishAni(TunerManager tunerManager)
    {
        // Attached before the button is shown, which LightFinish does last, or not at all.
        finishBtn.OnClick.SafeAddListener(() =>
        {
            tunerManager.returnBack();
            SongGuideFunnels.Begin("调音完成Go");
        });
        Runner.StartRoutine(LightFinish());
    }

    public void FinishBtnHaloAnim()
    {
        var halo = finishBtn.Node["Halo"];
        // One beat lasts 0.35 + 0.35 + 0.4 = 1.1 s and repeats without end.
        halo.Sequence().Append(halo.TweenScale(1.25f, 0.35)).Append(halo.TweenScale(1, 0.35)).AppendInterval(0.4).Loop();
    }

    public void TunerPanelGuideManual(TunerManager tunerManager) => Runner.RestartRoutine(ShowManualTuning(tunerManager));

    public void SetHandActive(bool isActive) => hand.Active = isActive;

    IEnumerator WalkThroughStrings(TunerManager tuner)
    {
        Logger.Log(TunerManager.TunesGuitar ? "吉他调音导航开始" : "尤克里里调音导航开始");
        var steps = TunerManager.TunesGuitar ? GuitarSteps : UkuleleSteps;
        Runner.MoveUnder(tuner.Node);
        tunerFinish.Active = false;
        tuner.guideHint.Init();
        yield return Wait.Seconds(0.01);

        tuner.SetNoteButton(false);
        tuner.hintRTF.Active = false;
        tuner.guideHint.ShowEffect();
        // Strings are tuned from the highest index down: with six steps, step 1 takes index 5 and
        // step 6 index 0.
        for (var step = 1; step <= steps.Length; step++)
            yield return TuneString(tuner, step, steps.Length - step, steps[step - 1]);

        // The finish stays until the page closes. The gauge would go on behind it, and answer the closing melody.
        tuner.EndTuner();
        tuner.guideHint.HideEffect();
        SwitchNoteActive(tuner, -1, true);
        app.audioManager.PlaySFX(TunerManager.TunesGuitar ? guitarTunedClip : ukuleleTunedClip);
        GuideItem.HighLight(tuner.Node["BackButton"]);
        // Must be read before TunerFinishAni: its coroutine calls SetTuner during the two seconds'
        // wait below, after which the answer could differ.
        var needGuide = GuideManager.GetTuner();
        TunerFinishAni(tuner);
        yield return Wait.Seconds(2);

        tuner.haveGuide1 = false;
        tuner.SetNoteButton(true);
        // The |= can only switch the button on: it appears if the tuning had been recorded before,
        // and otherwise stays as it was.
        tuner.showDemonstrationBtn.Active |= !needGuide;
    }

    IEnumerator TuneString(TunerManager tuner, int step, int index, (string TextId, TextAnchor? Style) hint)
    {
        if (step > 1)
            yield return Wait.Seconds(0.1);
        SwitchNoteActive(tuner, index, false);
        // The flag is still set from the string before; left so, this string would be passed at
        // once.
        Runner.guideFlag = false;
        tuner.GuideSetSwitch(false);
        tuner.OnClickNote(tuner.guitarHead.notes[index]);

        if (step == 2 && TunerManager.TunesGuitar)
            yield return Wait.Seconds(0.5);
        // The first string needs no Show, as WalkThroughStrings has already called ShowEffect.
        if (step > 1)
            tuner.guideHint.Show(step);
        // Null leaves the alignment alone: the third guitar text keeps MiddleCenter from the
        // second.
        if (hint.Style is { } style)
            tuner.guideHint.SetGuideTextStyle(style);
        tuner.guideHint.SetGuideText(StrRes.GetText(hint.TextId));
        // Logged at the second string, so a learner who never gets past the first isn't counted as
        // having started.
        if (step == 2)
            GuideItem.SendGuideLog("TunerNavigation_start");
        yield return Wait.Until(() => Runner.guideFlag);
        tuner.guideHint.StopDelay();
    }

    IEnumerator LightFinish()
    {
        var shade = tunerFinish.Require<Image>();
        var finishText = tunerFinish.Require<CanvasGroup>("FinishText");
        var finishImage = tunerFinish.Require<CanvasGroup>("FinishImage");
        var lamplight = finishImage.Node.Require<Image>("Lamplight");
        // Everything is made transparent while the node is still inactive, so nothing flashes up
        // when it is switched on.
        shade.Color = shade.Color.WithAlpha(0);
        finishText.Alpha = 0;
        finishImage.Alpha = 0;
        finishBtn.Node.Active = false;
        finishImage.Node["Instrument"].ActiveOnly(TunerManager.TunesGuitar ? "Guitar" : "Ukulele");
        yield return Wait.Seconds(0.1);

        tunerFinish.Active = true;
        // Not yielded, so the shade darkens while the picture fades in; a yield return marks where
        // the next step has to wait.
        shade.TweenAlpha(FinishShade, 0.2);
        yield return finishImage.TweenAlpha(1, 0.2);
        finishText.TweenAlpha(1, 0.1);
        yield return lamplight.TweenAlpha(0, 0.1);
        lamplight.TweenAlpha(1, 0.2);
        // Comes before the early exit, so the tuning is recorded with or without the button.
        RecordTuning();
        if (needProgressGuide)
            yield break;

        yield return Wait.Seconds(1);
        yield return finishText.TweenAlpha(0, 0.2);
        var group = finishBtn.Node.Require<CanvasGroup>();
        // Alpha goes to 0 before the button is activated, or it would show fully for a moment
        // before fading in.
        group.Alpha = 0;
        group.Node.Active = true;
        yield return group.TweenAlpha(1, 0.2);
        FinishBtnHaloAnim();
    }

    static void RecordTuning()
    {
        // Once the tuning is recorded, later walks send neither the log nor the funnel.
        if (!GuideManager.GetTuner())
            return;
        GuideItem.SendGuideLog("TunerNavigation_end");
        GuideManager.SetTuner();
        GuideFunnel.TunerFinish.Send();
    }

    IEnumerator ShowManualTuning(TunerManager tuner)
    {
        Runner.MoveUnder(tuner.Node);
        // Cleared before the hand appears, so that a flag left over from the walk doesn't end this
        // guide at once.
        Runner.guideFlag = false;
        yield return null;

        GuideItem.SendGuideLog("TunerManualModeNavigation_start");
        SetHandActive(true);
        // Four strokes of 0.15 s, going 20 to the left and back twice, and a rest of 0.4 s make a
        // cycle of one second.
        hand.Sequence().Append(hand.TweenX(hand.X - HandTravel, HandStroke).Loop(4, yoyo: true)).AppendInterval(0.4).Loop();
        yield return Wait.Until(() => Runner.guideFlag);
        tuner.haveGuide2 = false;
        Runner.Finish(NavigationProgressDefine.manuaTuning, "TunerManualModeNavigation_end");
    }
}
