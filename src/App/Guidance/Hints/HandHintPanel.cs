using Vesk.App.Practice;

namespace Vesk.App.Guidance;

/// <summary>A picture of a playing technique, laid over the paused song until a tap.</summary>
public sealed class HandHintPanel : Component
{
    static readonly Color Backdrop = Color.FromBytes(32, 45, 90).WithAlpha(0.8f);

    public Node clickText = null!;
    public Button button = null!;
    public float animDuration = 0.2f;

    PracticeManager? practiceManager;
    bool isGuide;

    /// <summary>The index of the child that shows it.</summary>
    public enum DirectionType
    {
        HandColor = 0,
        EM_E_AM_A = 1,
        Strum = 2,
        Arpeggiando = 3,
        Arpeggio = 4,
        UHandColor = 5,
        UEM_E_AM_A = 6,
        UArpeggio = 7,
    }

    public static Node getClone() => VeskResLoader.LoadAndInstantiate_Base("Prefabs/UI/PopUpPanels/HandHintPanel", null);

    /// <param name="isGuide">The learner didn't ask for it, so the song goes on afterwards.</param>
    public void Open(bool isGuide, DirectionType hintType, PracticeManager p)
    {
        practiceManager = p;
        this.isGuide = isGuide;
        p.playToggle.SetValue(false);
        Node.SetParent(p.Node);
        Node.Stretch();
        Node[(int)hintType].Active = clickText.Active = true;
        if (!isGuide)
            clickText.Require<Text>().Value = StrRes.GetText("990756");

        var backdrop = button.Node.Require<Image>();
        backdrop.Color = Backdrop.WithAlpha(0);
        backdrop.TweenColor(Backdrop, animDuration);
        button.OnClick.Add(Close);
    }

    public void Close()
    {
        if (isGuide)
            practiceManager?.playToggle.SetValue(true);
        Node.Destroy();
    }
}
