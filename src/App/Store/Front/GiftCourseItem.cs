/*
 * Fills one card of the course tab and reports its choice. Init shows a product or hides the card
 * when there is none, and a tap logs the choice and hands the card to NewGiftProduct, which the
 * card finds above itself. SetState only switches the frame.
 */
namespace Vesk.App.Store;

/// <summary>Which card of the course tab is meant. The last stands alone, for whatever grade is on offer.</summary>
public enum CourseGiftSku
{
    /// <summary>
    /// The order matters: Init puts the number of the picture into the image's name, so PrimarySku
    /// loads coursesku_0 and IntermediateSku coursesku_1.
    /// </summary>
    PrimarySku,
    IntermediateSku,
    AllSku,
    UniversalSku,
    none,
}

/// <summary>A plinth with a course package on it.</summary>
public sealed class GiftCourseItem : VeskElement
{
    /// <summary>What marks the chosen one.</summary>
    public Node frameRTF = null!;
    public Text priceText = null!;
    public Text originText = null!;

    public CourseGiftSku mCourseGiftSku { get; private set; } = CourseGiftSku.none;

    public Json_giftBagProduct? mProduct { get; private set; }

    NewGiftProduct Tab => Node.GetAbove<NewGiftProduct>()!;

    /// <param name="picture">The grade that the card shows.</param>
    public void Init(CourseGiftSku picture, Json_giftBagProduct? product, CourseGiftSku role)
    {
        // Both are stored before the null check, so a hidden card reports no product instead of
        // its previous one.
        mProduct = product;
        mCourseGiftSku = role;
        Node.Active = product is not null;
        if (product is null)
            return;
        Node.Require<Text>("Title").Value = StrRes.GetText(picture switch
        {
            CourseGiftSku.PrimarySku => "302672",
            CourseGiftSku.IntermediateSku => "302673",
            _ => "302674",
        });
        var traditionalPrice = Node.Require<Text>("price_TW");
        // Both texts get the price, and IsTraditional decides which of the two is seen.
        priceText.Value = traditionalPrice.Value = product.Price;
        originText.Value = StrRes.Format("302638", product.OriginPrice);
        priceText.Node.Active = !AppConst.IsTraditional;
        traditionalPrice.Node.Active = AppConst.IsTraditional;
        app.resourceManager.ShowImageFromName($"coursesku_{(int)picture}", Node.Require<RawImage>("courseImg"));
    }

    public void SetState(bool isChosen) => frameRTF.Active = isChosen;

    /// <summary>
    /// The sound and the purchase leads belong to the button's handler, so calling this directly
    /// chooses the card without them.
    /// </summary>
    public void OnClickSetState()
    {
        new LogRequest("ClickPackagePurchasePanelBtn").set("target", mProduct?.productId)
            .set("context", mCourseGiftSku == CourseGiftSku.UniversalSku ? "studyPlanOnly-1sku" : "studyPlanOnly-3sku").send();
        Tab.Choose(this);
    }

    protected override void OnCreate()
    {
        frameRTF.Require<Image>().Color = StoreColors.Accent;
        // Reads mProduct at the tap, so a later Init needs no new handler. Init hides a card
        // without a product, which is why the handler counts on one.
        Node.Require<Button>().OnClick.Add(() =>
        {
            app.audioManager.PlaySFXOnClickFunItem();
            OnClickSetState();
            LogSender.Send_PurchaseLeads($"选中{mProduct!.productId}礼包");
            TallyoSender.Send_Event_Key_Value(
                TallyoEventID.PurchaseLeads, "Tab1_Course", $"选中-{mProduct.name}-{mProduct.Price}元");
        });
    }
}
