/*
 * Keeps two alternative boxes, of which a Show call activates one and deactivates the other. The
 * Update methods change the words of a box that is already open, and are also what the Show calls
 * use to fill it. Hide has no argument: it tells from guideMap being active which way to leave.
 * Each new text brings its prompt back after a delay, through PromptLater.
 */
namespace Vesk.App.Guidance;

/// <summary>A guide's text box: over a map it slides up from below, over tuner and song it fades in.</summary>
public sealed class DialogBox : Component
{
    public Image guideMap = null!;
    public Image guideTunerAndPractice = null!;
    public Text guideMap_text1 = null!;
    public Text guideMap_text2 = null!;
    public Text guideTunerAndPractice_text1 = null!;
    public Text guideTunerAndPractice_text2 = null!;
    public Text guideTunerAndPractice_text3 = null!;
    public Node halfDarkRect = null!;
    public float animDurition = 0.8f;
    public float activeTouchScreenTextTime = 1.2f;

    Vector2 showPos;
    Vector2 hidePos;

    /// <summary>
    /// The third text is left out because it is switched on and off, not faded.
    /// </summary>
    Text[] FadingLines => [guideTunerAndPractice_text1, guideTunerAndPractice_text2];

    /// <param name="text2">The prompt to touch the screen, which comes a little later.</param>
    public void ShowGuideMapBox(string text1, string text2)
    {
        guideMap.Node.Active = true;
        guideTunerAndPractice.Node.Active = false;
        UpdateGuideMapText(text1, text2);
        Slide(showPos);
    }

    public void UpdateGuideMapText(string text1, string text2)
    {
        guideMap_text1.Value = text1;
        PromptLater(guideMap_text2, text2);
    }

    /// <param name="text3">The prompt to touch the screen, which comes a little later.</param>
    public void ShowTunerAndPracticeBox(string text1, string text2, string text3)
    {
        guideMap.Node.Active = false;
        guideTunerAndPractice.Node.Active = true;
        UpdateTunerAndPracticeText(text1, text2, text3);
        guideTunerAndPractice.TweenAlpha(1, animDurition);
    }

    public void UpdateTunerAndPracticeText(string text1, string text2, string text3)
    {
        guideTunerAndPractice_text1.Value = text1;
        guideTunerAndPractice_text2.Value = text2;
        foreach (var line in FadingLines)
        {
            // Each new text starts from clear, so it fades in even when the former one was fully
            // visible.
            line.Color = Color.White.WithAlpha(0);
            line.TweenAlpha(1, animDurition);
        }
        PromptLater(guideTunerAndPractice_text3, text3);
    }

    public void Hide()
    {
        if (guideMap.Node.Active)
        {
            guideMap_text2.Node.Active = false;
            Slide(hidePos);
            return;
        }

        guideTunerAndPractice_text3.Node.Active = false;
        // Only the alpha goes to 0; these nodes stay active.
        foreach (var graphic in (Graphic[])[.. FadingLines, guideTunerAndPractice])
            graphic.TweenAlpha(0, animDurition);
    }

    /// <summary>
    /// Sets both prompts, so the delayed call need not know which box is open.
    /// </summary>
    public void ActiveTouchScreenText() => guideMap_text2.Node.Active = guideTunerAndPractice_text3.Node.Active = true;

    protected override void OnCreate()
    {
        showPos = halfDarkRect.AnchoredPosition;
        // The place it has at creation is the shown one. At Y 100 with a height of 300 the box
        // starts hidden at Y -200.
        halfDarkRect.AnchoredPosition = hidePos = showPos - new Vector2(0, halfDarkRect.SizeDelta.Y);
    }

    void Slide(Vector2 to) => halfDarkRect.TweenAnchored(to, animDurition).Snap();

    void PromptLater(Text line, string prompt)
    {
        line.Node.Active = false;
        line.Value = prompt;
        After(activeTouchScreenTextTime, ActiveTouchScreenText);
    }
}
