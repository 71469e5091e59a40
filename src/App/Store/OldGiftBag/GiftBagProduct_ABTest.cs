/*
 * Shows an offer by name, price, coins and a button for its film. Init must come before TryLook,
 * which reads the film and the product's id from the offer kept here.
 */
namespace Vesk.App.Store;

/// <summary>A package that is shown by its film instead of by what comes with it.</summary>
public sealed class GiftBagProduct_ABTest : VeskElement
{
    Json_giftBagProduct product = new();

    public void Init(Json_giftBagProduct offer)
    {
        product = offer;
        Node.Require<Text>("Name").Value = offer.name;
        Node.Require<Text>("price").Value = StrRes.Format("300450", offer.Price);
        Node.Require<Text>("Coins").Value = StrRes.Format("995585", offer.totalRewardAmountForDisplay);
        Node["TryLook_btn"].Active = offer.videoInfo.videoUrl.Length > 0;
        Node["detailsBtn"].Active = offer.instrumentInfo.model.Length > 0;
    }

    public void TryLook()
    {
        app.audioManager.PlaySFXOnClickCourseItem();
        // The offer's videoUrl is only the id of a file. What gets played is the protectedUrl of
        // the reply, so nothing starts before that arrives.
        new Http_videoWithProtectedURL { staticFileId = product.videoInfo.videoUrl }
            .Send(reply => app.playgroundManager.LoadPracticeLessonTeachVideo(reply.protectedUrl));
        new LogRequest("ClickPackagePurchasePanelBtn").set("target", product.productId).set("action", "video").send();
    }
}
