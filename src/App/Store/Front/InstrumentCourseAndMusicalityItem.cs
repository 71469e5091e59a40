/*
 * Shows the price of an instrument course, of the musicality course and of the two together on one
 * card. The card doesn't mark itself as chosen: SelectSku tells the tab, which calls SetFrameUp on
 * all its cards.
 */
namespace Vesk.App.Store;

/// <summary>A course and musicality on one plinth, each with its own price and both with theirs.</summary>
public sealed class InstrumentCourseAndMusicalityItem : VeskElement
{
    /// <summary>
    /// Set by InitItem, which has to run before SelectSku.
    /// </summary>
    InstrumentCourseAndMusicality tab = null!;

    public Json_giftBagProduct json_GiftBagProduct { get; private set; } = new();

    public void InitItem(InstrumentCourseAndMusicality tab, Json_giftBagProduct product)
    {
        this.tab = tab;
        json_GiftBagProduct = product;
        Show("insInfo", product.studyPlanInfo.price, product.studyPlanInfo.originPrice);
        Show("musInfo", product.musicalityPrimaryStudyPlanInfo.price, product.musicalityPrimaryStudyPlanInfo.originPrice);
        Node.Require<Text>("bottom/price").Value = product.Price;
        Node.Require<Text>("insInfo/Text").Value = StrRes.GetText(product.giftCourseType switch
        {
            GiftCourseType.Primary => "302672",
            GiftCourseType.Intermediate => "302673",
            _ => "302674",
        });
        // Adds a handler at each call. The tab calls InitItem once for each card of a newly loaded
        // layout, so one tap selects and logs once.
        Node.Require<Button>().OnClick.Add(() =>
        {
            app.audioManager.PlaySFXOnClickFunItem();
            SelectSku();
            LogSender.Send_PurchaseLeads($"选中{product.skuProductItemsIdentifier}礼包");
        });
    }

    public void SelectSku() => tab.SetProduct(json_GiftBagProduct);

    /// <summary>
    /// The frame and the metronome's moving arm go together, so only the chosen card is in motion.
    /// </summary>
    public void SetFrameUp(bool isChosen) => Node["Frameup"].Active = Node.Require<Idle>("Metronome/Arm").Enabled = isChosen;

    void Show(string course, string price, string originPrice)
    {
        Node[course].Require<Text>("price").Value = price;
        Node.Require<Text>($"{course}/originPrice").Value = StrRes.Format("302638", originPrice);
    }
}
