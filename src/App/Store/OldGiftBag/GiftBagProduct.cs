/*
 * Fills the labels, pictures and prices of one offer from the server's product, each found by the
 * name or path of its node. Init writes everything in one pass and keeps nothing, so it can be
 * called again with another product. Compartments without content are hidden instead of left
 * blank.
 */
using Vesk.App.Learning;

namespace Vesk.App.Store;

/// <summary>What comes with a package, in the compartments of the open case.</summary>
public sealed class GiftBagProduct : Component
{
    public void Init(Json_giftBagProduct product)
    {
        var info = product.instrumentInfo;
        Show("Promise", StrRes.Format("997871", info.dailyMinutes, info.studyPlanDurationInDays, info.studyPlanTargetPractice));
        Show("studyPlanDescription", info.studyPlanDescription);
        // Prepare goes over the server's text only, not over our own. It turns "a b^c" into "a b"
        // with a fixed blank, then a new line with "c".
        Show("cardOne", $"{Prepare(info.cardOne)}\n{StrRes.Format("300415", info.pickCoinWorth)}");
        Show("cardTwo", $"{StrRes.Format("300416", product.rewardAmount)}\n{Prepare(info.cardTwo)}");
        Show("cardThree", $"{StrRes.Format("300467", product.avatarFrameName)}\n{StrRes.GetText("300468")}");
        Node["cardThree"].Parent!.Active = product.avatarFrameName.Length > 0;
        Node.Require<Image>("Frame").Sprite = UserManager.Instance!.GetAvatarFrameByOrder(ServerText.Int(product.avatarFrame));
        Show("cardFour", info.cardFour.Length > 0 ? Prepare(info.cardFour) : StrRes.GetText("997873"));
        // The chained assignment gives button and compartment the same state, so an offer without
        // a model shows neither.
        Node["detailsBtn"].Active = Node["instrument"].Active = info.model.Length > 0;
        Show("instrument/model", $"{info.name}\n{info.instrumentDetail.description}");
        VeskApplication.instance.resourceManager.ShowImageFromName(
            $"sellinstrument_{info.brand}{info.model}", Node.Require<RawImage>("instrument/Picture"));
        Show("originPrice", StrRes.Format("300465", product.OriginPrice));
        Show("price", StrRes.Format("300450", product.Price));
    }

    void Show(string label, string text) => Node.Require<Text>(label).Value = text;

    // The server marks line breaks, and its blanks never break.
    static string Prepare(string text) => text.Replace(' ', '\u00A0').Replace('^', '\n');
}
