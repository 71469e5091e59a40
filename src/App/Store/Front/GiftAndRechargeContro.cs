/*
 * Lays out the active tabs of its node from left to right at equal widths, and hides the whole bar
 * when fewer than two are active.
 */
namespace Vesk.App.Store;

/// <summary>Spreads the store's tabs over their bar.</summary>
public sealed class GiftAndRechargeContro : VeskElement
{
    const float Start = 19.35f;
    const float MarkHeight = 99.8f;
    const float WideTab = 424.26f;
    const float NarrowTab = 358.9684f;
    const int MostWideTabs = 3;

    public void SetGiftAndRechargeToggleRTF()
    {
        var shown = Node.Children.Where(tab => tab.Active).ToList();
        Node.Active = shown.Count > 1;
        // With four tabs each is 358.9684 wide, so the third starts at 19.35 + 2 * 358.9684 =
        // 737.2868.
        var width = shown.Count > MostWideTabs ? NarrowTab : WideTab;
        for (var i = 0; i < shown.Count; i++)
        {
            shown[i].AnchoredPosition = new(Start + i * width, 0);
            shown[i].Width = width;
            shown[i]["Checkmark"].Size = new(width, MarkHeight);
        }
    }
}
