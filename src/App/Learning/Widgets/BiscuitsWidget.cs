namespace Vesk.App.Learning;

/// <summary>A basket with the learner's biscuits, which hop for joy when others join them.</summary>
public sealed class BiscuitsWidget : WidgetViewBase
{
    // When the second biscuit is back in the basket.
    const float LandingSeconds = 0.85f;

    public AudioClip? landingClip;

    public override void Init()
    {
        Listen<RefreshBiscuitsCoinMessage>(_ => UpdateView());
        UpdateView();
    }

    public override void Show()
    {
    }

    public override void Hide()
    {
    }

    public override void UpdateView() =>
        Node.Require<Text>("bgImage/biscuitsImage/bgImage/biscuitsNum").Value = $"{app.userManager.me?.BiscuitsCoin}";

    internal void Welcome()
    {
        Node.Require<Animator>().Play("hop");
        After(LandingSeconds, () => app.audioManager.PlaySFX(landingClip));
    }
}
