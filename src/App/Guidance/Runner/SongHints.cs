/*
 * Shows one-time hints on the practice and score screens, each as a coroutine started on Runner.
 * Guides 2 to 7 choose a picture and key by instrument in Explain, open a HandHintPanel and
 * destroy their own node. The Practice mode guide stops the song, explains speed and then looping
 * through ShowPracticeHint, and sets the song playing again. It and the hint after repeated
 * failures wait for Runner.guideFlag, which their click handlers set, so the flag is cleared
 * before each wait.
 */
using System.Collections;
using Vesk.App.Practice;
using static Vesk.App.Guidance.HandHintPanel.DirectionType;

namespace Vesk.App.Guidance;

/// <summary>
/// What a learner is shown once around a song: the Practice mode, a new technique, a way out after many failures.
/// </summary>
public sealed class SongHints : GuidePart
{
    const int DropDownOrder = 3;

    static readonly Color HighLightColor = Color.Rgb(0xF3C641);

    public Button practiceMask = null!;

    /// <summary>
    /// The mask's parent also holds the hint text, so both appear and vanish together.
    /// </summary>
    Node PracticeHint => practiceMask.Node.Parent!;

    public void PracticeModeGuide1(PracticeManager practiceManager)
    {
        // The note guide polls and clears the same Runner.guideFlag, so it would swallow the taps
        // meant for these hints.
        Runner.StopPracticeNoteGuide();
        Runner.StartRoutine(PracticeModeGuide1Coroutines(practiceManager));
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
        // Ordered by number, so 1 is the note guide at index 0 and 7 the last entry; a number
        // outside 1 to 7 throws.
        Action<PracticeManager>[] guides =
        [
            Runner.Notes.PracticePanelGuide1, PracticePanelGuide2, PracticePanelGuide3, PracticePanelGuide4,
            PracticePanelGuide5, PracticePanelGuide6, PracticePanelGuide7,
        ];
        guides[number - 1](practiceManager);
    }

    public void ContinuousFailedGuide() => Runner.StartRoutine(ContinuousFailedGuideCoroutines());

    /// <summary>Gives the pictures and texts that colour; the result puts their own back.</summary>
    static Action Tint(Color color, params Graphic[] graphics)
    {
        // The old colours are copied before any is changed; the returned action relies on that
        // copy.
        var before = Array.ConvertAll(graphics, graphic => (graphic, graphic.Color));
        Array.ForEach(graphics, graphic => graphic.Color = color);
        return () => Array.ForEach(before, entry => entry.graphic.Color = entry.Color);
    }

    void Explain(
        PracticeManager practiceManager, int number, HandHintPanel.DirectionType guitar, HandHintPanel.DirectionType ukulele)
    {
        // Number 2 gives HandColor with "practice2" for guitar, and UHandColor with "upractice2"
        // otherwise. The key is what gets marked as done, so each instrument has its own record.
        var (picture, key) = GlobalData.IsGuitar ? (guitar, $"practice{number}") : (ukulele, $"upractice{number}");
        Runner.StartRoutine(ShowTechnique(practiceManager, picture, key));
    }

    IEnumerator ShowTechnique(PracticeManager practiceManager, HandHintPanel.DirectionType picture, string key)
    {
        yield return null;
        HandHintPanel.getClone().Require<HandHintPanel>().Open(true, picture, practiceManager);
        // Counts as done once the panel has been opened, whether or not it is read to the end.
        GuideManager.MarkDone(key);
        Node.Destroy();
    }

    IEnumerator PracticeModeGuide1Coroutines(PracticeManager practiceManager)
    {
        Runner.rayCastMask.Active = true;
        Runner.MoveUnder(practiceManager.Node);
        yield return Wait.Seconds(0.5);

        GuideItem.SendGuideLog("PracticeModeNavigation_start");
        // The song is halted for the length of both hints and started again just before Finish.
        practiceManager.playToggle.SetValue(false);
        practiceMask.OnClick.Add(() => Runner.guideFlag = true);
        var dropDown = practiceManager.Node["dropDown"].GetOrAdd<Canvas>();
        // Its own sorting lifts the drop-down to the highlight order for the speed hint. It is
        // switched off for the loop hint, so that only A and B are lit, and comes back with
        // DropDownOrder.
        dropDown.OverrideSorting = true;
        dropDown.SortingOrder = GuideItem.HighLightOrder;
        yield return ExplainSpeed(practiceManager.Node["_VariableSpeed"]);
        dropDown.OverrideSorting = false;
        yield return ExplainLoop(practiceManager.Node["LeftA"], practiceManager.Node["RightB"]);

        dropDown.OverrideSorting = true;
        dropDown.SortingOrder = DropDownOrder;
        practiceManager.playToggle.SetValue(true);
        Runner.Finish(NavigationProgressDefine.practicemode1, "PracticeModeNavigation_end");
    }

    IEnumerator ExplainSpeed(Node speed)
    {
        var arrows = Node["ArrowsImg"];
        var plate = speed["GuidePlate"];
        var restore = Tint(
            HighLightColor, speed.Require<Text>("_bpmValue"), speed.Require<Text>("Text"), speed.Require<Text>("Percent"));
        arrows.Active = plate.Active = true;
        GuideItem.HighLight(arrows);
        // The anchor is the upper right corner, so the negative offsets lead inwards: 598 to the
        // left and 371 down.
        yield return ShowPracticeHint("200005", corner: Vector2.One, new(-598, -371), pivotX: 0.5f, tail: "Up");
        arrows.Active = plate.Active = false;
        restore();
    }

    IEnumerator ExplainLoop(Node left, Node right)
    {
        // Adding the two actions joins them, so the single restore() below puts back both images
        // and both letters.
        var restore = Tint(HighLightColor, left.Require<Image>("_leftImage"), right.Require<Image>("_rightImage"))
            + Tint(Color.Rgb(0x1E2452), left.Require<Text>("Letter"), right.Require<Text>("Letter"));
        GuideItem.HighLight(left);
        GuideItem.HighLight(right);
        // Anchored at the lower right corner: 215.19 to the left and 258 up. Pivot 1 makes that
        // the text's right edge.
        yield return ShowPracticeHint("200007", corner: Vector2.UnitX, new(-215.19f, 258), pivotX: 1, tail: "Down");
        GuideItem.CancelHighLight(left);
        GuideItem.CancelHighLight(right);
        restore();
    }

    // A tap anywhere goes on, and so does trying out the control that is lit.
    IEnumerator ShowPracticeHint(string textId, Vector2 corner, Vector2 place, float pivotX, string tail)
    {
        var hintText = PracticeHint["hintText"];
        hintText.SetAnchor(corner);
        hintText.Pivot = new Vector2(pivotX, 0.5f);
        hintText.AnchoredPosition = place;
        hintText.Require<Text>("Text").Value = Sentences.BreakOnce(StrRes.GetText(textId));
        hintText["Tails"].ActiveOnly(tail);
        PracticeHint.Active = true;
        // Cleared as the hint appears, or the tap that ended the hint before would end this one
        // too.
        Runner.guideFlag = false;

        // A click that answers a box isn't meant for the hint, but has closed the box by the time that it is seen here.
        bool wasCovered;
        do
        {
            // Read before the frame passes, so it tells of the state before the click. If a box is
            // open in frame 10 and a click closes it in frame 11, wasCovered is still true and the
            // hint stays; from frame 12 on a tap counts.
            wasCovered = MessageBox.Instance.IsShow;
            yield return null;
        }
        while (wasCovered || !(Runner.guideFlag || Input.Current.WentUp));
        PracticeHint.Active = false;
    }

    IEnumerator ContinuousFailedGuideCoroutines()
    {
        var result = ScorePanel.GetInstance();
        yield return Wait.Seconds(0.5);
        // The pattern fails for null as well as for a destroyed panel, so either ends the guide
        // after the wait.
        if (result is not { IsDestroyed: false })
            yield break;

        Runner.guideFlag = false;
        Runner.ShowClickCircle(result.Node["_RightButtonText"], () => Runner.guideFlag = true);
        // The panel may close without a tap; waiting for that too keeps the coroutine from
        // hanging.
        yield return Wait.Until(() => Runner.guideFlag || result.IsDestroyed);
        if (result.IsDestroyed)
            yield break;
        // Reached only after a tap, so a learner who just leaves the panel doesn't use up the
        // hint.
        GuideManager.MarkDone(NavigationProgressDefine.MAXFAILEDpracticemode);
        result.RePractice();
    }
}
