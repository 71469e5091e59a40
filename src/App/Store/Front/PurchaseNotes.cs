namespace Vesk.App.Store;

/// <summary>The notes at the end of a store page, which a tap opens and closes.</summary>
public sealed class PurchaseNotes : Component
{
    const float OpenHeight = 1262.25f;
    const float ClosedHeight = 460;

    public Node contentRect = null!;
    public Node bottomRect = null!;
    public Node purchaseNotesTextRect = null!;
    public Node closeRect = null!;
    public Node openRect = null!;

    public void PurchaseNotesToggleChange(bool isOpen)
    {
        openRect.Active = !isOpen;
        closeRect.Active = purchaseNotesTextRect.Active = isOpen;
        bottomRect.Height = isOpen ? OpenHeight : ClosedHeight;
        if (isOpen)
            LogSender.Send_PurchaseLeads("点击查看购买须知");
        UpdateContent();
    }

    public void UpdateContent() => contentRect.Height = bottomRect.Height + Math.Abs(bottomRect.Y);

    protected override void OnCreate()
    {
        Node.Require<Text>("Label").Color = StoreColors.Ink;
        Node.Require<Toggle>().OnValueChanged.Add(PurchaseNotesToggleChange);
    }
}
