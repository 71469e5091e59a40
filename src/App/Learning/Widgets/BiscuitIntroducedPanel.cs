namespace Vesk.App.Learning;

/// <summary>Explains what biscuits are for, and leads to the exchange store.</summary>
public sealed class BiscuitIntroducedPanel : Panel
{
    const string Page = "饼干";

    public override void OnOpen() => Tallyo.PageBegin(Page);

    public override void OnClose() => Tallyo.PageEnd(Page);

    void OnExchangeClick()
    {
        app.audioManager.PlaySFXOnClickFunItem();
        PopMe();
        app.canvasManager.PushPanel(VeskPanel.ExchangePanel);
    }
}
