using System.Collections;
using static Vesk.App.Guidance.HandHintPanel.DirectionType;

namespace Vesk.App.Guidance;

// The other guides around a song: the Practice mode, new techniques, many failures and a learner without an instrument.
public sealed partial class GuideItem
{
    const int DropDownOrder = 3;
    const float SilenceSeconds = 60;

    static readonly Color HighLightColor = Color.Rgb(0xF3C641);

    public Button practiceMask = null!;

    Node PracticeHint => practiceMask.Node.Parent!;

    public void PracticeModeGuide1(PracticeManager practiceManager)
    {
        StopPracticeNoteGuide();
        StartRoutine(PracticeModeGuide1Coroutines(practiceManager));
    }

    public void PracticePanelGuide2(PracticeManager practiceManager) => Explain(practiceManager, 2, HandColor, UHandColor);

    public void PracticePanelGuide3(PracticeManager practiceManager) => Explain(practiceManager, 3, EM_E_AM_A, UEM_E_AM_A);

    public void PracticePanelGuide4(PracticeManager practiceManager) => Explain(practiceManager, 4, Strum, Strum);

    public void PracticePanelGuide5(PracticeManager practiceManager) => Explain(practiceManager, 5, Arpeggiando, Arpeggiando);

    public void PracticePanelGuide6(PracticeManager practiceManager) => Explain(practiceManager, 6, Arpeggio, UArpeggio);

    public void PracticePanelGuide7(PracticeManager practiceManager) => Explain(practiceManager, 7, Arpeggio, Arpeggio);

    /// <summary>Starts one of the guides 1 to 7.</summary>
    public void PracticePanelGuide(int number, PracticeManager practiceManager)
    {
        Action<PracticeManager>[] guides =
        [
            PracticePanelGuide1, PracticePanelGuide2, PracticePanelGuide3, PracticePanelGuide4,
            PracticePanelGuide5, PracticePanelGuide6, PracticePanelGuide7,
        ];
        guides[number - 1](practiceManager);
    }

    public void ContinuousFailedGuide() => StartRoutine(ContinuousFailedGuideCoroutines());

    /// <summary>Asks a learner without an instrument what to do instead.</summary>
    public void DontHaveGuitarHandler(PracticeManager practiceManager)
    {
        new LogRequest("reactToIfGuitarOwner").set("target", "false").send();
        TallyoSender.Send_Click("reactToIfGuitarOwner-false");
        if (AppConst.IsRegion_CN)
        {
            var shop = StrRes.GetText(GlobalData.IsGuitar ? "301931" : "301932");
            guideHint.ShowMusicalityHint(StrRes.GetText("301929"), StrRes.GetText("301930"), shop)
                .SetButtons(GoToMusicality, null, () => GoToInstruments(practiceManager));
        }
        else
        {
            guideHint.ShowGiftHint(StrRes.Format("301919", GlobalData.CurrentInstrumentName), StrRes.GetText("301402"))
                .SetRightButton(() => AnswerPrompt(practiceManager, plays: true));
        }
    }

    /// <summary>Gives the pictures and texts that colour; the result puts their own back.</summary>
    static Action Tint(Color color, params Graphic[] graphics)
    {
        var before = Array.ConvertAll(graphics, graphic => (graphic, graphic.Color));
        Array.ForEach(graphics, graphic => graphic.Color = color);
        return () => Array.ForEach(before, entry => entry.graphic.Color = entry.Color);
    }

    void Explain(
        PracticeManager practiceManager, int number, HandHintPanel.DirectionType guitar, HandHintPanel.DirectionType ukulele)
    {
        var (picture, key) = GlobalData.IsGuitar ? (guitar, $"practice{number}") : (ukulele, $"upractice{number}");
        StartRoutine(ShowTechnique(practiceManager, picture, key));
    }

    IEnumerator ShowTechnique(PracticeManager practiceManager, HandHintPanel.DirectionType picture, string key)
    {
        yield return null;
        HandHintPanel.getClone().Require<HandHintPanel>().Open(true, picture, practiceManager);
        GuideManager.MarkDone(key);
        Node.Destroy();
    }

    IEnumerator PracticeModeGuide1Coroutines(PracticeManager practiceManager)
    {
        rayCastMask.Active = true;
        MoveUnder(practiceManager.Node);
        yield return Wait.Seconds(0.5);

        SendGuideLog("PracticeModeNavigation_start");
        practiceManager.playToggle.SetValue(false);
        practiceMask.OnClick.Add(() => guideFlag = true);
        var dropDown = practiceManager.Node["dropDown"].GetOrAdd<Canvas>();
        (dropDown.OverrideSorting, dropDown.SortingOrder) = (true, HighLightOrder);
        yield return ExplainSpeed(practiceManager.Node["_VariableSpeed"]);
        dropDown.OverrideSorting = false;
        yield return ExplainLoop(practiceManager.Node["LeftA"], practiceManager.Node["RightB"]);

        (dropDown.OverrideSorting, dropDown.SortingOrder) = (true, DropDownOrder);
        practiceManager.playToggle.SetValue(true);
        Finish(NavigationProgressDefine.practicemode1, "PracticeModeNavigation_end");
    }

    IEnumerator ExplainSpeed(Node speed)
    {
        var (arrows, plate) = (Node["ArrowsImg"], speed["GuidePlate"]);
        var restore = Tint(
            HighLightColor, speed.Require<Text>("_bpmValue"), speed.Require<Text>("Text"), speed.Require<Text>("Percent"));
        arrows.Active = plate.Active = true;
        HighLight(arrows);
        yield return ShowPracticeHint("200005", corner: Vector2.One, new(-598, -371), pivotX: 0.5f, tail: "Up");
        arrows.Active = plate.Active = false;
        restore();
    }

    IEnumerator ExplainLoop(Node left, Node right)
    {
        var restore = Tint(HighLightColor, left.Require<Image>("_leftImage"), right.Require<Image>("_rightImage"))
            + Tint(Color.Rgb(0x1E2452), left.Require<Text>("Letter"), right.Require<Text>("Letter"));
        HighLight(left);
        HighLight(right);
        yield return ShowPracticeHint("200007", corner: Vector2.UnitX, new(-215.19f, 258), pivotX: 1, tail: "Down");
        CancelHighLight(left);
        CancelHighLight(right);
        restore();
    }

    // A tap anywhere goes on, and so does trying out the control that is lit.
    IEnumerator ShowPracticeHint(string textId, Vector2 corner, Vector2 place, float pivotX, string tail)
    {
        var hintText = PracticeHint["hintText"];
        hintText.SetAnchor(corner);
        (hintText.Pivot, hintText.AnchoredPosition) = (new Vector2(pivotX, 0.5f), place);
        hintText.Require<Text>("Text").Value = Sentences.BreakOnce(StrRes.GetText(textId));
        hintText["Tails"].ActiveOnly(tail);
        (PracticeHint.Active, guideFlag) = (true, false);
        yield return null;
        yield return Wait.Until(() => guideFlag || Input.Current.WentUp);
        PracticeHint.Active = false;
    }

    IEnumerator ContinuousFailedGuideCoroutines()
    {
        var result = ScorePanel.GetInstance();
        yield return Wait.Seconds(0.5);
        if (result is not { IsDestroyed: false })
            yield break;

        guideFlag = false;
        ShowClickCircle(result.Node["_RightButtonText"], () => guideFlag = true);
        yield return Wait.Until(() => guideFlag || result.IsDestroyed);
        if (result.IsDestroyed)
            yield break;
        GuideManager.MarkDone(NavigationProgressDefine.MAXFAILEDpracticemode);
        result.RePractice();
    }

    // Whoever has neither played nor tapped a single note after both hints probably has nothing to play on.
    IEnumerator AskForInstrument(PracticeManager practiceManager)
    {
        yield return Wait.Seconds(SilenceSeconds);
        if (recordOrder == 0 && !practiceManager.IsDestroyed && practiceManager.state == E_States.Empty
            && app.canvasManager.CheckTopPanel(VeskPanel.PracticePanel))
            DontHaveGuitarHandler(practiceManager);
    }

    void CloseNoInstrumentPrompt() => guideHint.Node.Active = false;

    void AnswerPrompt(PracticeManager practiceManager, bool plays)
    {
        app.audioManager.PlaySFXOnClickFunItem();
        CloseNoInstrumentPrompt();
        guideFlag = true;
        practiceManager.playToggle.SetValue(plays);
    }

    void GoToMusicality()
    {
        if (GuideManager.IsPending(NavigationProgressDefine.showMusicality))
            GuideManager.MarkDone(NavigationProgressDefine.showMusicality);
        CloseNoInstrumentPrompt();
        SendGuideLog("PracticePop-3-1");

        // Once the song's screen has gone, the note guide ends the runner.
        app.canvasManager.SwitchPanel(VeskPanel.ProfilePanel);
    }

    void GoToInstruments(PracticeManager practiceManager)
    {
        AnswerPrompt(practiceManager, plays: false);
        GuideManager.MarkDone(NavigationProgressDefine.practiceshowgift);
        SendGuideLog("PracticePop-3-2");
        InstrumentOffer.Open();
        practiceManager.Keys.CheckGiftBagShow();
    }
}
