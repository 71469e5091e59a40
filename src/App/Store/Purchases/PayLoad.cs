namespace Vesk.App.Store;

/// <summary>Says how a payment goes. A result hides itself.</summary>
public sealed class PayLoad : Component
{
    const float ResultSeconds = 1;

    public Text hintText = null!;

    public void ShowPayHint(string hintStr, bool payingIsEnd)
    {
        Node.Active = true;
        hintText.Value = payingIsEnd ? hintStr : $"{hintStr}...";
        if (payingIsEnd)
            After(ResultSeconds, HidePayHint);
    }

    public void HidePayHint() => Node.Active = false;
}
