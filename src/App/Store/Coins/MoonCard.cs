namespace Vesk.App.Store;

/// <summary>
/// The two monthly cards. Only the held one shows as held. With the lower one held the higher one stays on offer, with the
/// higher one held the lower one disappears.
/// </summary>
public sealed class MoonCard : Component
{
    public MoonCardProductDatail boJinProduct = null!;
    public MoonCardProductDatail zuanShiProduct = null!;

    public void Init(Json_monthlySubscription data)
    {
        MoonCardProductDatail[] cards = [boJinProduct, zuanShiProduct];
        var held = data.products.FindIndex(product => product.productId == data.currentMonthlyCard?.productId);
        foreach (var (tier, card) in cards.Index())
        {
            if (tier >= data.products.Count || tier < held)
                card.Hide();
            else if (tier == held)
                card.ShowYiGou(data.products[tier], data.currentMonthlyCard!.endDate);
            else
                card.Init(data.products[tier], held < 0 ? "" : StrRes.Format("990959", data.products[held].name));
        }
    }
}
